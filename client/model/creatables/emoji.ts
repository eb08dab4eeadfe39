import type * as P from '#protocol'
import {
  applyChangeHandler,
  type ChangeHandlers,
  type Qualified,
  type RecordCheck,
  recordCheck,
  setValue,
  throwOnChange,
  update,
} from '../entity.ts'
import { EntityVisibility } from '../values/visibility.ts'
import { Creatable, creatableChangeHandlers } from './creatable.ts'

type Required = 'creator' | 'id' | 'kind'
export const assertIsQualifiedEmoji: RecordCheck<P.Emoji.Emoji, Required> = recordCheck('Emoji', [
  'creator',
  'id',
  'kind',
])

const kindOf = (kind: P.Emoji.EmojiKind): string | P.Common.Uuid =>
  kind.Match<string | P.Common.Uuid>({ Code: text => text.value, Asset: uuid => uuid })

export class Emoji extends Creatable<P.Id.EmojiId> {
  codename: string
  /** The character, or the ID of the picture of a custom emoji. */
  kind: string | P.Common.Uuid
  visibility: EntityVisibility
  constructor(record: Qualified<P.Emoji.Emoji, Required>) {
    super(record)
    this.codename = record.codename?.value ?? ''
    this.kind = kindOf(record.kind)
    this.visibility = new EntityVisibility(record.visibility)
  }
  applyChange(change: P.Emoji.EmojiChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  compare(other: Emoji) {
    return this.name.localeCompare(other.name)
  }
  isAsset() {
    return !this.isCode()
  }
  isCode() {
    return typeof this.kind === 'string'
  }
}

const changeHandlers: ChangeHandlers<Emoji, P.Emoji.EmojiChange> = {
  ...creatableChangeHandlers,
  Codename: setValue('codename'),
  Kind: (emoji, kind) => {
    emoji.kind = kindOf(kind)
  },
  Visibility: update('visibility'),
  Create: throwOnChange('Emoji/applyChange', 'Create changes should not be applied to an existing emoji.'),
}
