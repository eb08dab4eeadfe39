import { Account } from '../account/account.ts'
import { Message } from '../chat/message.ts'
import { Asset } from '../creatables/asset.ts'
import { Catalog } from '../creatables/catalog.ts'
import { Emoji } from '../creatables/emoji.ts'
import { Experience } from '../creatables/experience.ts'
import { ExperienceList } from '../creatables/experienceList.ts'
import { Gallery } from '../creatables/gallery.ts'
import { Library } from '../creatables/library.ts'
import { Order } from '../creatables/order.ts'
import { Product } from '../creatables/product.ts'
import { Reactables } from '../creatables/reactables.ts'
import { Wallet } from '../creatables/wallet.ts'
import { Group } from '../group/group.ts'
import { GroupProfile } from '../group/profile.ts'
import { Role } from '../group/role.ts'

/** The types of entities whose notifications can be looked up. */
export enum EntityType {
  Account = 0,
  Asset = 1,
  Catalog = 2,
  Creation = 3,
  CreationList = 4,
  Emoji = 5,
  Gallery = 6,
  Group = 7,
  GroupProfile = 8,
  Library = 9,
  Message = 10,
  Order = 11,
  Play = 12,
  Post = 13,
  Product = 14,
  Reactables = 15,
  Role = 16,
  Wallet = 17,
}

const CLASSES = {
  Account,
  Asset,
  Catalog,
  Creation: Experience,
  CreationList: ExperienceList,
  Emoji,
  Gallery,
  Group,
  GroupProfile,
  Library,
  Message,
  Order,
  Product,
  Reactables,
  Role,
  Wallet,
}
type Classes = typeof CLASSES
type Classified = { [K in keyof Classes]: [(typeof EntityType)[K], InstanceType<Classes[K]>] }[keyof Classes]

/** Keyed by class name, for a fast lookup: a chat checks hundreds of messages when it opens. Builds keep the names. */
const TYPES = new Map(Object.entries(CLASSES).map(([name, known]) => [known.name, EntityType[name as keyof Classes]]))

/** Returns a model with its type, or null for any other value. */
export function classifyEntity(model: unknown): Classified | null {
  const type = TYPES.get((model as object | null)?.constructor?.name ?? '')
  return type === undefined ? null : ([type, model] as Classified)
}
