import type { Product } from '#client/model/creatables/product.ts'
import { isGroup, type Owner } from '#client/model/owner.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useCommerceStore } from '#client/stores/commerce.ts'
import { useExperienceStore } from '#client/stores/experience.ts'

type Offered = Pick<Product, 'experienceId'>

/** Returns the experience of a product; null if there is none or it isn't loaded. */
export const getProductEntity = ({ experienceId }: Offered) =>
  experienceId === null ? null : useExperienceStore().getExperience(experienceId)

/** Whether the library of an account or group contains the product's experience. */
export function entityOwnsProduct(entity: Owner | null, { experienceId }: Offered) {
  const library = useCommerceStore().getEntityLibrary(entity)
  return Boolean(library && experienceId !== null && library.hasExperience(experienceId))
}

/** Whether the user may buy a product for an account or group. */
export function canPurchase(entity: Owner | null, product: Offered) {
  const { activeAccount } = useAccountStore()
  if (!entity || !activeAccount || entityOwnsProduct(entity, product)) return false
  return !isGroup(entity) || entity.members.canCreateOrders(activeAccount.id)
}
