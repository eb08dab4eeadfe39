import { describe, expect, it } from 'vitest'
import * as P from '#protocol'
import { EventHeading } from '../describe/headings.ts'
import { AttachmentSet } from './attachments.ts'
import { CreatableIds } from './creatableIds.ts'
import { CREATABLE_KINDS, readCreatableEvent, readCreatablesChange } from './creatableKinds.ts'
import { attachment } from './entity.ts'
import { ProfileLinkSet } from './profileLinks.ts'

const valueId = (id: number) => new P.Data.ValueId(id)

describe('tables', () => {
  it('contain the headings of events', () => {
    expect(EventHeading).toMatchObject({
      CreationListAdded: 'Experience List Added',
      TaskListColumnCreate: 'Task Column Created',
      WalletTaskIdRemoved: 'Wallet Removed From Task',
      ProfileLastSeen: '"Last Seen" Changed',
    })
  })

  it('find the ID and the change in an event', () => {
    const change = P.Creation.CreationListChange.Name(new P.Common.Name('Best'))
    const event = new P.Creation.CreationListEvent({ creationListId: new P.Id.CreationListId(4), change })
    expect(readCreatableEvent(P.Creatable.CreatableEvent.CreationList(event))).toMatchObject({
      row: { section: 'CreationLists', routeParam: 'experienceList' },
      id: 4,
      change,
    })
    const entry = P.Common.EntryChange.Remove(valueId(5))
    expect(readCreatablesChange(P.Creatable.CreatablesChange.GalleryIds(entry))).toMatchObject({ id: 5 })
    expect(readCreatablesChange(P.Creatable.CreatablesChange.KitIds(entry))).toBeNull()
  })

  it('store the IDs of all kinds except for libraries', () => {
    const ids = new CreatableIds()
    for (const { idsKind } of CREATABLE_KINDS)
      ids.applyChange(P.Creatable.CreatablesChange[idsKind](P.Common.EntryChange.Insert(valueId(5))))
    expect(Object.values(ids).map(set => [...set])).toEqual(Array(10).fill([5]))
    expect(ids.experienceListIds.has(5)).toBe(true)
  })
})

it('AttachmentSet stores attachments by kind and ignores unsupported kinds', () => {
  const { AttachmentTarget, AttachmentsChange, AttachmentsKind, Attachments, AttachmentEntries, AttachmentLabel } =
    P.Attachment
  const held = AttachmentsKind.Actual(new AttachmentEntries([[valueId(3), AttachmentLabel.None()]]))
  const set = new AttachmentSet(
    new Attachments({ assets: held, groups: AttachmentsKind.Count(new P.TorvelRuntime.TorvelUint32(4)) }),
  )
  const asset = AttachmentTarget.AssetId(new P.Id.AssetId(3))
  expect([set.assetIds, set.groupIds, set.hasAsset(3), set.hasAttachment(asset)]).toEqual([[3], [], true, true])
  const document = AttachmentTarget.DocumentId(new P.Id.DocumentId(3))
  set.update(AttachmentsChange.Insert(attachment(document)))
  expect(set.hasAttachment(document)).toBe(false)
  set.update(AttachmentsChange.Remove(attachment(asset)))
  expect(set.assetIds).toEqual([])
})

it('ProfileLinkSet uses the last non-empty link of each kind and returns it to the link editor', () => {
  const data = [
    { kind: 'LinkedIn', value: 'ada' },
    { kind: 'LinkedIn', value: 'lovelace' },
    { kind: 'LinkedIn', value: '' },
    { kind: 'Website', value: 'https://a.example' },
  ] as const
  const links = ProfileLinkSet.linkDataToLinks(data)
  expect(links.values.map(link => link.value.value)).toEqual(data.map(({ value }) => value))
  const set = new ProfileLinkSet({ links })
  expect([set.linkedIn, set.website, set.email]).toEqual(['lovelace', 'https://a.example', null])
  expect(set.getLinkData()).toEqual([data[1], data[3]])
})
