import fc from 'fast-check'
import { describe, expect, test } from 'vitest'
import * as P from '#protocol'
import { definitions, exportedClass, read, sample, write } from './types.samples.ts'

const { TorvelBool, TorvelEmpty, TorvelId, TorvelInt8, TorvelString, TorvelUint16, TorvelUint128 } = P.TorvelRuntime
const { TorvelChar, TorvelUint8, TorvelUint32, DecodingError } = P.TorvelRuntime
const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex')
const bytes = (text: string) => Uint8Array.from(Buffer.from(text.replaceAll(' ', ''), 'hex'))

describe('encoding', () => {
  const flag = new TorvelEmpty()
  const account = new P.Id.AccountId(5)
  const cases: Record<string, [P.TorvelRuntime.Type, string]> = {
    'a struct omits undefined fields': [
      new P.Torvel.Annotation({ name: new TorvelString('x') }),
      '00000007 0001 00000001 78',
    ],
    'a struct without fields': [new P.Torvel.Annotation(), '00000000'],
    'fields are sorted by name, not by ID': [
      new P.Product.AgeRange({ min: new P.Product.MinAge(12), max: new P.Product.MaxAge(17) }),
      '00000006 0001 11 0000 0c',
    ],
    'upper-case letters are sorted before lower-case ones': [
      new P.Torvel.Field({
        annotations: new P.Torvel.Annotations(),
        annotationSet: new P.Torvel.FieldAnnotationSet(),
        id: new P.Torvel.FieldId(7),
      }),
      '00000010 0005 00000000 0000 00000000 0001 0007',
    ],
    'a renamed field is sorted by its schema name: arguments': [
      new P.Torvel.Annotation({ name: new TorvelString('x'), torvelArguments: new P.Torvel.Arguments() }),
      '0000000d 0000 00000000 0001 00000001 78',
    ],
    'a renamed field is sorted by its schema name: type': [
      new P.Storage.EntityPath({
        value: new P.Data.ValuePath(),
        entityVersion: new P.Torvel.Version(2),
        torvelType: new P.Storage.TypePath(new P.Storage.DriveId(1), new P.TypeId(2), new P.TypeVersion(3)),
      }),
      '0000001a 0004 00000002 0005 000000010000000200000003 0003 00000000',
    ],
    'a renamed field is sorted by its schema name: from': [
      new P.Look.ConicGradient({ stops: new P.Look.ConicGradientStopList(), torvelFrom: new P.Look.Degrees(360) }),
      '0000000a 0000 0168 0001 00000000',
    ],
    'a flag consists only of its field ID': [new P.Storage.Claim({ write: flag, read: flag }), '00000004 0003 0004'],
    'a kind without a value consists only of its number': [P.Data.Boundary.All(flag), '0000'],
    'a kind with a value': [P.Data.Boundary.Last(new P.Data.Count(50)), '0003 00000032'],
    'a list': [new P.Data.ValueIdList([new P.Data.ValueId(1), new P.Data.ValueId(1)]), '00000008 00000001 00000001'],
    'a set keeps equal elements': [new P.Data.ValueIdSet([account, account]), '00000008 00000005 00000005'],
    'a map': [
      new P.Data.FieldValueMap([
        [new P.Torvel.FieldId(1), P.Data.Value.Basic(P.Data.BasicValue.Bool(new TorvelBool(true)))],
      ]),
      '00000007 0001 0001 0001 01',
    ],
    'a tuple has no size or field IDs': [new P.Id.DisplayId(new P.Id.KitId(1), new TorvelUint16(2)), '00000001 0002'],
    'a tuple of one member': [new P.Workspace.WorkingApp(new P.Asset.AppId(9)), '00000009'],
    'an alias of a map': [
      new P.Account.TaskReceipts([[account, new P.Torvel.SecondClock(1n)]]),
      '0000000c 00000005 0000000000000001',
    ],
    'a signed number': [P.Data.Value.Basic(P.Data.BasicValue.Int8(new TorvelInt8(-1))), '0001 000a ff'],
    '64-bit numbers are exact': [new P.Common.Coins(2n ** 64n - 2n), 'ffffffff fffffffe'],
    '128-bit numbers are exact': [
      P.Data.BasicValue.Uint128(new TorvelUint128(0x0102030405060708_090a0b0c0d0e0f10n)),
      '000c 0102030405060708 090a0b0c0d0e0f10',
    ],
    'characters are 32 bits wide': [
      P.Rule.KeyFilter.Custom(new P.Rule.CharSet([new TorvelChar('a')])),
      '0001 00000004 00000061',
    ],
    'roles are 8 bits wide': [
      new P.Storage.UserRoleMap([[new P.Crypto.UserId(9), new P.Storage.RoleIdSet([new P.Storage.RoleId(1)])]]),
      '00000009 00000009 00000001 01',
    ],
    'a path': [
      new P.Storage.Path({
        driveId: new P.Storage.DriveId(5),
        asset: P.Storage.AssetPath.Entity(new P.Storage.EntityPath({ entityId: new P.Data.ValueId(7) })),
      }),
      '00000014 0001 0000 00000006 0001 00000007 0000 00000005',
    ],
    'blocking an account': [
      P.Account.AccountChange.Blocked(P.Account.BlockedChange.AccountIds(P.Common.EntryChange.Insert(account))),
      '0001 0000 0000 00000005',
    ],
    'removing a group from the favorites': [
      P.Account.AccountChange.Groups(
        new P.Account.GroupsEvent(new P.Id.GroupId(3), P.Account.GroupsChange.Favorite(new TorvelBool(false))),
      ),
      '000f 00000003 0005 00',
    ],
    'a friend request': [
      new P.Account.FriendEvent(
        P.Account.FriendId.AccountId(account),
        P.Account.FriendChange.Invited(P.Account.InviteRole.Sender()),
      ),
      '0000 00000005 0005 0001',
    ],
    'a preference for a kind of change': [
      new P.Account.AccountNotificationPreferences([
        [
          P.ChangeKind.AccountChangeKind.FriendAccepted(),
          new P.Account.NotificationPreferences({ level: P.Account.NotificationLevel.Device() }),
        ],
      ]),
      '0000000a 0006 00000004 0003 0001',
    ],
    'a member': [
      new P.Group.Member({ state: P.Group.MemberState.Active(), roleId: new P.Id.RoleId(1) }),
      '0000000a 0001 00000001 0002 0000',
    ],
    'a set of permissions': [
      P.Permission.GroupPermissions.Random(
        new P.Permission.GroupPermissionSet([
          P.Permission.GroupPermission.AssetView(),
          P.Permission.GroupPermission.ChatMessageCreate(),
        ]),
      ),
      '0001 00000004 003f 0005',
    ],
    'a report': [
      new P.Moderation.Report({
        reason: P.Moderation.Reason.Spam(),
        location: P.Moderation.Location.AccountId(account),
        entity: P.Moderation.Entity.AccountId(account),
      }),
      '00000014 0003 0000 00000005 0005 0005 00000005 0002 0007',
    ],
    'the kind of a picture': [
      P.Asset.AssetKind.Image(
        P.Asset.Image.Raster(
          P.Asset.Raster.Png(
            new P.Asset.Sizes([new P.Asset.Size({ width: new TorvelUint32(150), height: new TorvelUint32(150) })]),
          ),
        ),
      ),
      '0000 0000 0002 00000010 0000000c 0001 00000096 0002 00000096',
    ],
    'a license': [
      new P.Commerce.LicenseEntry(
        P.Commerce.LicenseEntryId.KitId(new P.Id.KitId(3)),
        new P.Commerce.License({ seats: P.Common.Seats.Fixed(new TorvelUint32(2)) }),
      ),
      '0002 00000003 00000008 0000 0000 00000002',
    ],
    'a credit of coins': [
      new P.Commerce.Credit(new P.Common.Coins(5n), P.Commerce.CreditKind.OrderId(new P.Id.OrderId(7))),
      '0000000000000005 0000 00000007',
    ],
    'a credit of a role': [P.Product.Credit.Translator(), '0007'],
    'an opaque color': [new P.Rgb.Color(new P.Rgb.Red(255), new P.Rgb.Green(128), new P.Rgb.Blue(0)), 'ff 80 00'],
    'a length': [P.Look.Unit.Percentage(new TorvelUint8(50)), '0000 32'],
  }

  test.each(Object.entries(cases))('%s', (_, [value, expected]) => {
    const wire = bytes(expected)
    expect(hex(write(value))).toBe(hex(wire))
    expect(hex(write(read(value.constructor as never, wire)))).toBe(hex(wire))
  })
})

test('reads the fields of every type in any order, and writes them in a fixed order', () => {
  for (const definition of definitions) {
    const { type, label } = exportedClass(definition)
    const kinds = definition.family === 'union' ? definition.items : [undefined]
    for (const kind of kinds) {
      const same = fc.property(fc.gen(), any => {
        const { sent, written } = sample(any, definition, kind)
        const value = read(type, Uint8Array.from(sent))
        expect([label, hex(write(value))]).toEqual([label, hex(Uint8Array.from(written))])
        expect([value.Id(), value.Name(), value.Version()]).toEqual([definition.id, definition.name, 0])
      })
      fc.assert(same, { numRuns: 2 })
    }
  }
})

describe('unknown fields and kinds', () => {
  test.each([
    ['Unexpected field id (8) for type (DataBoundary)', P.Data.Boundary, '0008'],
    ['Unexpected field id (1) for type (AuthIos)', P.Auth.Ios, '00000002 0001'],
    ['Unexpected field id (0) for type (ErrorError)', P.Error.Error, '0000'],
    ['Unexpected field id (78) for type (ChangeKindAccountChangeKind)', P.ChangeKind.AccountChangeKind, '004e'],
    ['Unexpected field id (381) for type (ChangeKindGroupChangeKind)', P.ChangeKind.GroupChangeKind, '017d'],
    ['Unexpected field id (4) for type (DataBasicValue)', P.Rule.StepReturn, '0001 0001 0004'],
    ['Unexpected field id (3) for type (LookElement)', P.Look.Elements, '00000002 0003'],
  ])('%s', (message, type, wire) => {
    expect(() => read<unknown>(type, bytes(wire))).toThrow(new DecodingError(message))
  })

  test('rejects every unassigned number in every struct and union', () => {
    for (const definition of definitions) {
      if (definition.family !== 'struct' && definition.family !== 'union') continue
      const { type, label } = exportedClass(definition)
      const known = definition.items.map(item => item.id)
      for (let id = 0; id <= Math.max(...known) + 1; id++) {
        if (known.includes(id)) continue
        const number = id.toString(16).padStart(4, '0')
        const wire = definition.family === 'struct' ? `00000002${number}` : number
        expect(() => read(type, bytes(wire))).toThrow(
          new DecodingError(`Unexpected field id (${id}) for type (${label})`),
        )
      }
    }
  })
})

describe('conflicting names', () => {
  const name = new P.Common.Name('x')

  test('a kind can have the name of an accessor', () => {
    const renamed = P.Auth.DeviceChange.Name(name)
    expect([renamed.Name(), renamed.is, renamed.value]).toEqual(['DeviceChange', 'Name', name])
    const version = P.Variant.KitChange.Version(new P.Common.Version(3))
    expect([version.Version(), version.is]).toEqual([0, 'Version'])
    const id = P.Data.BasicValue.Id(new TorvelId(7))
    expect([id.Id(), id.is]).toEqual([196, 'Id'])
    const kind = P.Emoji.EmojiChange.Kind(P.Emoji.EmojiKind.Code(new TorvelString('x')))
    expect([kind.kind, kind.is]).toEqual([2, 'Kind'])
    const value = P.Rule.StepParameter.Value(P.Data.Value.Basic(id))
    expect([value.is, value.value]).toEqual(['Value', P.Data.Value.Basic(id)])
  })

  test('types can share a short name or an ID', () => {
    const accounts = new P.Account.Groups()
    const groups = new P.Group.Groups()
    expect(accounts.Is(groups)).toBe(true)
    expect([accounts.Id(), groups.Id()]).toEqual([1248, 1149])
    const checksum = P.Crypto.Checksum.Sha256(new TorvelString('x'))
    expect([checksum.Id(), checksum.Name()]).toEqual([new TorvelId(1).Id(), 'Checksum'])
  })

  test('a set reports its own type when another type is expected', () => {
    expect(() => new P.Common.UuidSet().Assert('x')).toThrow('Expected [CommonUuidSet] but got [UUIDSet].')
    expect(() => new P.Common.UuidSet().Assert('UUIDSet')).not.toThrow()
  })
})

test('a map keeps entries with equal keys, and finds the last one', () => {
  const wire = bytes('00000014 0004 00000004 0003 0000 0004 00000004 0003 0001')
  const preferences = read(P.Account.GroupNotificationPreferences, wire)
  expect(preferences.size).toBe(2)
  const found = preferences.get(P.ChangeKind.GroupChangeKind.ChatMessageCreate())
  expect(found?.level?.is).toBe('Device')
  expect(hex(write(preferences))).toBe(hex(wire))
})

test('decodes a flag as present', () => {
  const claim = read(P.Storage.Claim, bytes('00000002 0003'))
  expect([claim.read, claim.write]).toEqual([new TorvelEmpty(), undefined])
})
