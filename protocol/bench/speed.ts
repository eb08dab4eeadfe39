/** Measures how fast this protocol, protobuf.js and JSON encode and decode the same records. */
import protobuf from 'protobufjs'
import * as P from '#protocol'
import { messages, messageValues, profiles, profileValues } from './records.ts'

const { root } = protobuf.parse(`
  syntax = "proto3";
  message Color { uint32 red = 1; uint32 green = 2; uint32 blue = 3; }
  message Link { oneof kind { string twitter = 1; string facebook = 2; string discord = 3; string twitch = 5; } }
  message Profile {
    optional string cover = 1; optional Color coverColor = 2; optional string description = 3; optional uint32 kind = 4;
    optional uint64 lastSeen = 5; repeated Link links = 6; optional string name = 7; optional string picture = 8;
    optional uint32 state = 9; optional uint32 status = 10; optional string statusMessage = 11;
    optional uint32 visibility = 12;
  }
  message ProfileEntry { uint32 id = 1; Profile profile = 2; }
  message Profiles { repeated ProfileEntry all = 1; }
  message Elements { repeated Element all = 1; }
  message Element { oneof kind { Elements bold = 1; Elements root = 5; string text = 6; } }
  message ReactionTime { uint32 accountId = 1; uint64 time = 2; }
  message Reaction { uint32 emoji = 1; repeated ReactionTime times = 2; }
  message Message {
    optional uint32 accountId = 1; optional uint64 created = 2; optional uint32 id = 3; optional Element element = 4;
    repeated Reaction reactions = 5; optional uint32 state = 6;
  }
  message Messages { repeated Message all = 1; }
`)

const profileShape = {
  all: profiles.map(({ id, profile }) => ({
    id,
    profile: { ...profile, links: profile.links.map(twitch => ({ twitch })) },
  })),
}
const messageShape = {
  all: messages.map(({ parts, reactions, ...message }) => ({
    ...message,
    element: {
      root: { all: parts.flatMap(({ plain, bold }) => [{ text: plain }, { bold: { all: [{ text: bold }] } }]) },
    },
    reactions: reactions.map(({ emoji, ...time }) => ({ emoji, times: [time] })),
  })),
}

interface Codec {
  encode(): Uint8Array
  decode(bytes: Uint8Array): unknown
}

function ours(value: P.TorvelRuntime.Type, type: { Read(b: P.TorvelRuntime.Buffer): unknown }): Codec {
  return {
    encode() {
      const b = new P.TorvelRuntime.Buffer()
      value.Write(b)
      const bytes = b.toBytes()
      b.release()
      return bytes
    },
    decode: bytes => type.Read(new P.TorvelRuntime.Buffer(0, bytes)),
  }
}
function protobufjs(name: string, shape: object): Codec {
  const type = root.lookupType(name)
  const value = type.fromObject(shape)
  return { encode: () => type.encode(value).finish(), decode: bytes => type.decode(bytes) }
}
function json(shape: object): Codec {
  const encoder = new TextEncoder()
  const decoder = new TextDecoder()
  return {
    encode: () => encoder.encode(JSON.stringify(shape)),
    decode: bytes => JSON.parse(decoder.decode(bytes)),
  }
}

const subjects: Record<string, Record<string, Codec>> = {
  '5,000 profiles': {
    ours: ours(profileValues, P.Account.Profiles),
    'protobuf.js': protobufjs('Profiles', profileShape),
    JSON: json(profileShape),
  },
  '500 messages': {
    ours: ours(messageValues, P.Chat.Messages),
    'protobuf.js': protobufjs('Messages', messageShape),
    JSON: json(messageShape),
  },
}

const ROUNDS = 60

/**
 * Returns the median time of each task, in milliseconds. The tasks take turns, so that load on the machine affects all
 * of them.
 */
function race(tasks: Record<string, () => unknown>) {
  const times = Object.fromEntries(Object.keys(tasks).map(name => [name, [] as number[]]))
  for (let round = -ROUNDS / 2; round < ROUNDS; round++)
    for (const [name, task] of Object.entries(tasks)) {
      const start = performance.now()
      task()
      if (round >= 0) times[name]!.push(performance.now() - start)
    }
  return Object.entries(times).map(([name, all]) => ({ name, time: all.sort((a, b) => a - b)[ROUNDS / 2]! }))
}

export function measureSpeed() {
  const rows = []
  for (const [subject, codecs] of Object.entries(subjects)) {
    const frames = Object.fromEntries(Object.entries(codecs).map(([name, codec]) => [name, codec.encode()]))
    const tasks = (make: (codec: Codec, bytes: Uint8Array) => () => unknown) =>
      Object.fromEntries(Object.entries(codecs).map(([name, codec]) => [name, make(codec, frames[name]!)]))
    const races = {
      encode: race(tasks(codec => codec.encode)),
      decode: race(tasks((codec, bytes) => () => codec.decode(bytes))),
    }
    for (const [direction, results] of Object.entries(races))
      for (const { name, time } of results)
        rows.push({
          task: `${direction} ${subject}`,
          with: name,
          ms: Number(time.toFixed(2)),
          'times ours': Number((time / results[0]!.time).toFixed(2)),
          bytes: frames[name]!.length,
        })
  }
  return rows
}
