import type * as P from '#protocol'
import { AttachmentSet } from '../attachments.ts'
import { EntityModel, type Qualified, type RecordCheck, recordCheck, setValue, update } from '../entity.ts'
import { EntityCreator } from '../values/creator.ts'
import { EntityState } from '../values/state.ts'

type OwnedFields = 'creator' | 'id'
type Ownable = { creator?: unknown; id?: unknown }
export type Owned<R extends Ownable> = Qualified<R, OwnedFields>
export type OwnedCheck<R extends Ownable> = RecordCheck<R, OwnedFields>
/** Returns the check for most records, which requires a creator and an ID. */
export const ownedCheck = <R extends Ownable>(name: string, message?: string): OwnedCheck<R> =>
  recordCheck(name, ['creator', 'id'], message)

interface OwnedRecord<Id> {
  id: Id
  creator: P.Auth.Creator
  attachments?: P.Attachment.Attachments
}

/** An entity with a creator. */
export abstract class OwnedEntity<Id extends { value: number }> extends EntityModel<Id> {
  attachments: AttachmentSet
  creator: EntityCreator
  constructor(record: OwnedRecord<Id>) {
    super(record.id)
    this.attachments = new AttachmentSet(record.attachments)
    this.creator = new EntityCreator(record.creator)
  }
}

/** An entity with a creator and a name. */
export abstract class Creatable<Id extends { value: number }> extends OwnedEntity<Id> {
  name: string
  state: EntityState
  constructor(record: OwnedRecord<Id> & { name?: P.Common.Name; state?: P.Common.State }) {
    super(record)
    this.name = record.name?.value ?? ''
    this.state = new EntityState(record.state)
  }
}

export const ownedChangeHandlers = { Attachments: update('attachments'), Creator: update('creator') }
export const creatableChangeHandlers = { ...ownedChangeHandlers, Name: setValue('name'), State: update('state') }
