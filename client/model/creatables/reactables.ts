import type * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import { idValues } from '../../util/ids.ts'
import { applyChangeHandler, type ChangeHandlers, setValue, throwOnChange, update, updateIdSet } from '../entity.ts'
import { EntityVisibility } from '../values/visibility.ts'
import { Creatable, creatableChangeHandlers, type Owned, type OwnedCheck, ownedCheck } from './creatable.ts'

export const assertIsQualifiedReactables: OwnedCheck<P.Reaction.Reactables> = ownedCheck(
  'Reactables',
  'Reactables is missing required fields.',
)

/** A set of emoji to react with. */
export class Reactables extends Creatable<P.Id.ReactablesId> {
  created: Date | null
  description: string
  emojiIds: Set<number>
  visibility: EntityVisibility
  constructor(record: Owned<P.Reaction.Reactables>) {
    super(record)
    this.created = dateOf(record.created)
    this.description = record.description?.value ?? ''
    this.emojiIds = new Set(idValues(record.emojiIds))
    this.visibility = new EntityVisibility(record.visibility)
  }
  applyChange(change: P.Reaction.ReactablesChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
}

const changeHandlers: ChangeHandlers<Reactables, P.Reaction.ReactablesChange> = {
  ...creatableChangeHandlers,
  Description: setValue('description'),
  EmojiIds: updateIdSet('emojiIds'),
  Visibility: update('visibility'),
  Create: throwOnChange('Reactables/applyChange', 'Create changes should not be applied to a existing reactables.'),
}
