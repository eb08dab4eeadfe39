import type { Looks } from '../pictures.ts'

/** Password of all seeded accounts. */
export const PASSWORD = 'mirevo-1'
/** Address of the account that `npm start` suggests for signing in. */
export const EXAMPLE = 'mira@mirevo.test'

interface Person {
  name: string
  status: string
  about: string
  color: readonly [number, number, number]
  looks: Looks
}

/** The seeded accounts. Each signs in as KEY@mirevo.test. */
export const people = {
  mira: {
    name: 'Mira Holm',
    status: 'Drawing clouds until the harbor opens',
    about: 'Art and far too many sketchbooks. I keep Skylark Studio on time, mostly.',
    color: [74, 129, 173],
    looks: { wall: '#a9cfe6', skin: '#f2c9a5', hair: '#7a3b24', shirt: '#2f5d86', long: true },
  },
  jonas: {
    name: 'Jonas Reed',
    status: 'In a meeting with a compiler',
    about: 'I make things move, then I make them stop moving.',
    color: [222, 148, 62],
    looks: { wall: '#f3d08b', skin: '#e8b48a', hair: '#2e2622', shirt: '#a8552c' },
  },
  tala: {
    name: 'Tala Ruiz',
    status: 'Headphones on',
    about: 'Sound, music and the odd recipe.',
    color: [142, 84, 160],
    looks: { wall: '#d9bfe6', skin: '#b97a50', hair: '#1d1a24', shirt: '#7a3f91', long: true },
  },
  finn: {
    name: 'Finn Okafor',
    status: 'Building one more bridge',
    about: 'Level design. Trains, mainly. Always trains.',
    color: [58, 140, 98],
    looks: { wall: '#b5dcc0', skin: '#7d4d33', hair: '#17130f', shirt: '#2d7350' },
  },
  suki: {
    name: 'Suki Lind',
    status: 'Watering something',
    about: 'Plants on the balcony, films on Sunday.',
    color: [200, 84, 104],
    looks: { wall: '#f2bfc6', skin: '#f4d6bb', hair: '#d8a545', shirt: '#b8455c', long: true },
  },
} satisfies Record<string, Person>

export type PersonName = keyof typeof people

export const friends: [PersonName, PersonName][] = [
  ['mira', 'jonas'],
  ['mira', 'tala'],
  ['suki', 'mira'],
  ['suki', 'finn'],
  ['jonas', 'tala'],
]
/** Pending friend requests, each with its sender and receiver. */
export const requests: [PersonName, PersonName][] = [['finn', 'mira']]
