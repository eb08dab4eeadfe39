import type { PersonName } from './people.ts'

interface Experience {
  name: string
  caption: string
  about: string
  maker: PersonName
  price: bigint
  color: readonly [number, number, number]
  scene: readonly string[]
}

/** The example experiences. Each is sold as a product. */
export const experiences: Experience[] = [
  {
    name: 'Skylark Harbor',
    caption: 'A quiet place between two clouds',
    about: 'Tie up your airship, feed the gulls and find out who lights the lighthouse.',
    maker: 'mira',
    price: 0n,
    color: [74, 129, 173],
    scene: ['#bfe0ee', '#fff3c9', '#8fb8cf', '#5b8fb0', '#2f5d86'],
  },
  {
    name: 'Tiny Trains',
    caption: 'Every village deserves a station',
    about: 'Lay tracks over hills and kitchen tables, and bring everybody home before the soup gets cold.',
    maker: 'finn',
    price: 250n,
    color: [78, 128, 82],
    scene: ['#f9dfa6', '#fff7dd', '#c7b36a', '#7d9a57', '#3c6b4a'],
  },
  {
    name: 'Humming Hills',
    caption: 'A landscape that sings back',
    about: 'Walk slowly, listen closely and take a melody home.',
    maker: 'tala',
    price: 120n,
    color: [142, 84, 160],
    scene: ['#d9c8ee', '#fff0d6', '#b39ad0', '#8660ad', '#54367c'],
  },
  {
    name: 'Clockwork Pond',
    caption: 'Ducks, gears and a little patience',
    about: 'Wind up the ducks, mend the water wheel and keep the pond on time.',
    maker: 'jonas',
    price: 180n,
    color: [52, 128, 122],
    scene: ['#c5ebe3', '#fdf6cf', '#8cc7bb', '#4c978d', '#225e5b'],
  },
  {
    name: 'Moon Bakery',
    caption: 'Warm bread for whoever is awake',
    about: 'Knead by starlight, and find out who leaves the tiny footprints in the flour.',
    maker: 'suki',
    price: 90n,
    color: [98, 88, 158],
    scene: ['#353b6e', '#fbe9b7', '#4b4d87', '#6a5b96', '#8d6a9c'],
  },
  {
    name: 'Kite Weather',
    caption: 'The wind does the rest',
    about: 'Build a kite from what the day leaves behind, and see how far the string reaches.',
    maker: 'mira',
    price: 0n,
    color: [196, 84, 84],
    scene: ['#fbd3c6', '#fff4da', '#ee9f8c', '#cf6a62', '#8e3b47'],
  },
]

export const catalog = { name: 'Fresh air', about: 'Small worlds for a free evening.' } as const

/** Feature 7 shows everything in neutral colors. The others have no effect yet. */
export const features = [
  { id: 7, name: 'Neutral colors', about: 'Grays in place of the colors of people and groups.', state: 'Beta' },
  { id: 8, name: 'Experience lists', about: 'Collect experiences and share the list.', state: 'Inactive' },
  { id: 9, name: 'Voice rooms', about: 'Talk while you build.', state: 'NonFunctional' },
] as const
