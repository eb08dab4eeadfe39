/** Data for the benchmarks: 5,000 profiles and 500 messages, each as plain records and as protocol values. */
import * as P from '#protocol'

const words = 'the quick brown fox paints a slow river über den Fluß while 日本 sleeps and everyone 🎨 draws'.split(' ')
const text = (seed: number, count: number) =>
  Array.from({ length: count }, (_, at) => words[(seed * 7 + at * 5) % words.length]).join(' ')
const uuid = (seed: number) => `${(seed * 2654435761).toString(16).padStart(12, '0')}-4a1b-8c2d-0123456789ab`
const START = 1_790_000_000

export const profiles = Array.from({ length: 5000 }, (_, id) => ({
  id: id + 1,
  profile: {
    cover: uuid(id),
    coverColor: { red: id % 256, green: (id * 3) % 256, blue: (id * 7) % 256 },
    description: text(id, 14),
    kind: 1,
    lastSeen: START + id,
    links: [text(id, 1), text(id + 1, 1)],
    name: text(id, 2),
    picture: uuid(id + 1),
    state: 0,
    status: id % 3,
    statusMessage: text(id, 4),
    visibility: 1,
  },
}))

export const messages = Array.from({ length: 500 }, (_, id) => ({
  accountId: (id % 40) + 1,
  created: START + id,
  id: id + 1,
  parts: Array.from({ length: 4 }, (_, at) => ({ plain: text(id + at, 12), bold: text(id + at, 2) })),
  reactions: Array.from({ length: id % 4 }, (_, emoji) => ({ emoji, accountId: id + emoji, time: START + id })),
  state: 0,
}))
type ProfileRecord = (typeof profiles)[number]['profile']
type MessageRecord = (typeof messages)[number]

const { Account, Chat, Common, Display, Id, Reaction, Rgb, Torvel, TorvelRuntime } = P
const kind = (number: number) => [Account.Status.Online(), Account.Status.Busy(), Account.Status.Offline()][number]!

const profile = (r: ProfileRecord) =>
  new Account.Profile({
    cover: new Common.Uuid(r.cover),
    coverColor: new Rgb.Color(
      new Rgb.Red(r.coverColor.red),
      new Rgb.Green(r.coverColor.green),
      new Rgb.Blue(r.coverColor.blue),
    ),
    description: new Common.Description(r.description),
    kind: Account.ProfileKind.Personal(),
    lastSeen: new Torvel.SecondClock(BigInt(r.lastSeen)),
    links: new Common.Links(r.links.map(name => Common.Link.Twitch(new Common.Username(name)))),
    name: new Common.Name(r.name),
    picture: new Common.Uuid(r.picture),
    state: Account.AccountState.Active(),
    status: kind(r.status),
    statusMessage: new Common.StatusMessage(r.statusMessage),
    visibility: Common.Visibility.Public(),
  })

const textElement = (value: string) =>
  new Display.Element({ kind: Display.ElementKind.Text(new TorvelRuntime.TorvelString(value)) })

const message = (r: MessageRecord) =>
  new Chat.Message({
    accountId: new Id.AccountId(r.accountId),
    created: new Torvel.SecondClock(BigInt(r.created)),
    id: new Id.MessageId(r.id),
    element: new Display.Element({
      kind: Display.ElementKind.Root(
        new Display.Elements(
          r.parts.flatMap(part => [
            textElement(part.plain),
            new Display.Element({ kind: Display.ElementKind.Bold(new Display.Elements([textElement(part.bold)])) }),
          ]),
        ),
      ),
    }),
    reactions: new Reaction.Reactions(
      r.reactions.map(({ emoji, accountId, time }) => [
        Reaction.Reaction.Emoji(new Id.EmojiId(emoji)),
        new Reaction.AccountReactionTimes([[new Id.AccountId(accountId), new Torvel.SecondClock(BigInt(time))]]),
      ]),
    ),
    state: Common.State.Active(),
  })

export const profileValues = new Account.Profiles(profiles.map(r => [new Id.AccountId(r.id), profile(r.profile)]))
export const messageValues = new Chat.Messages(messages.map(message))
