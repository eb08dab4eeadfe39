import * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import { applyChangeHandler, attachment, type ChangeHandlers, setValue, throwOnChange, update } from '../entity.ts'
import { LibraryLicense } from '../values/license.ts'
import { EntityVisibility } from '../values/visibility.ts'
import { Creatable, creatableChangeHandlers, type Owned, type OwnedCheck, ownedCheck } from './creatable.ts'

export const assertIsQualifiedLibrary: OwnedCheck<P.Commerce.Library> = ownedCheck('Library')

const licensesOf = (licenses: Iterable<readonly [{ value: number }, P.Commerce.License]> = []) =>
  new Map(Array.from(licenses, ([id, license]) => [id.value, new LibraryLicense(license)]))

/** The licenses of an owner, keyed by the ID of the licensed entity. */
export class Library extends Creatable<P.Id.LibraryId> {
  created: Date | null
  description: string
  experiences: Map<number, LibraryLicense>
  reactables: Map<number, LibraryLicense>
  visibility: EntityVisibility
  constructor(record: Owned<P.Commerce.Library>) {
    super(record)
    this.created = dateOf(record.created)
    this.description = record.description?.value ?? ''
    this.experiences = licensesOf(record.licenses?.creationIds)
    this.reactables = licensesOf(record.licenses?.reactablesIds)
    this.visibility = new EntityVisibility(record.visibility)
  }
  applyChange(change: P.Commerce.LibraryChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  hasExperience(id: AnyId) {
    return this.experiences.has(idValue(id))
  }
  hasReactables(id: AnyId) {
    return this.reactables.has(idValue(id))
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.LibraryId(this.torvelId), label)
  }
  /** Returns the licenses of the entry's kind, or null for kits, whose licenses aren't stored. */
  licensesFor(entry: P.Commerce.LicenseEntryId) {
    if (entry.IsOfKind('CreationId')) return this.experiences
    return entry.IsOfKind('ReactablesId') ? this.reactables : null
  }
}

const changeHandlers: ChangeHandlers<Library, P.Commerce.LibraryChange> = {
  ...creatableChangeHandlers,
  Description: setValue('description'),
  Visibility: update('visibility'),
  Licenses: (library, change) =>
    change.Match({
      Insert: ({ licenseEntryId: id, license }) =>
        void library.licensesFor(id)?.set(id.value.value, new LibraryLicense(license)),
      Remove: id => void library.licensesFor(id)?.delete(id.value.value),
    }),
  Create: throwOnChange('Library/applyChange', 'Create changes should not be applied to an existing library.'),
}
