import type { Product } from '#client/model/creatables/product.ts'
import { isGroup, type Owner } from '#client/model/owner.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useCommerceStore } from '#client/stores/commerce.ts'
import { useExperienceStore } from '#client/stores/experience.ts'

type Offered = Pick<Product, 'experienceId'>

/** What a product gives, as far as it is known. */
export const getProductEntity = ({ experienceId }: Offered) =>
  experienceId === null ? null : useExperienceStore().getExperience(experienceId)

/** Whether somebody's library holds what a product gives. */
export function entityOwnsProduct(entity: Owner | null, { experienceId }: Offered) {
  const library = useCommerceStore().getEntityLibrary(entity)
  return Boolean(library && experienceId !== null && library.hasExperience(experienceId))
}

/** Whether the user may buy it for this owner. */
export function canPurchase(entity: Owner | null, product: Offered) {
  const { activeAccount } = useAccountStore()
  if (!entity || !activeAccount || entityOwnsProduct(entity, product)) return false
  return !isGroup(entity) || entity.members.canCreateOrders(activeAccount.id)
}
