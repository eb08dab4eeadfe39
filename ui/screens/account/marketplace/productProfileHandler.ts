import * as P from '#protocol'
import type { Experience } from '#client/model/creatables/experience.ts'
import type { Product } from '#client/model/creatables/product.ts'
import { isNotBlank, orDefault } from '#client/util/text.ts'
import { t } from '#ui/kit/i18n/i18n.ts'
import { reportEntity } from '../../social/profile/moderation.ts'
import type { ProfileHandler, Statistic } from '../../social/profile/profileHandler.ts'
import PurchaseWidget from './PurchaseWidget.vue'

const nothing = async () => {}

/** Experience with the product that sells it. In a library, there may be no product. */
export interface Offer {
  experience: Experience
  product: Product | null
}

/** Handler for the profile of a product, which can be viewed, reported and bought, but not edited. */
export class ProductProfileHandler implements ProfileHandler {
  readonly termKey = 'product'
  readonly auditRoute = null
  readonly canAudit = false
  readonly canBlock = false
  readonly canEdit = false
  readonly canEditName = false
  readonly canMessage = false
  readonly canReport = true
  readonly canView = true
  readonly isBlocked = false
  readonly product: Product | null
  readonly experience: Experience
  constructor(product: Product | null, experience: Experience) {
    this.product = product
    this.experience = experience
  }
  get callToAction() {
    return this.product ? { component: PurchaseWidget, props: { product: this.product } } : undefined
  }
  get description() {
    return orDefault(this.product?.description ?? '', this.experience.description)
  }
  get hasStatusMessage() {
    return isNotBlank(this.experience.caption)
  }
  get shareWith() {
    return { title: `${this.experience.name} | Mirevo`, description: 'Check out this product on Mirevo' }
  }
  get statistics(): Statistic[] {
    const { ageRange, playerCount } = this.experience
    return [
      { type: 'text', label: t('forms.fields.playerCount.label'), value: playerCount.toString() },
      ...(ageRange.minimumAge ? [{ type: 'text', label: 'Age Range', value: ageRange.toString() } as const] : []),
    ]
  }
  block = nothing
  changeAccentColor = nothing
  changeCoverPhoto = nothing
  changeName = nothing
  changeProfilePhoto = nothing
  changeStatusMessage = nothing
  report() {
    const { torvelId } = this.experience
    reportEntity(P.Moderation.Entity.CreationId(torvelId), P.Moderation.Location.CreationId(torvelId))
  }
}
