import type { PersonName } from './people.ts'

/**
 * A message with its time, author, text and reactions. The text uses the marks of `richText`; reactions list the
 * accounts for each emoji.
 */
type Line = [when: string, who: PersonName, text: string, reactions?: Record<string, PersonName[]>]

export interface GroupStory {
  name: string
  about: string
  color: readonly [number, number, number]
  /** Colors of the group's picture and cover, from the sky down to the nearest hill. */
  scene: readonly string[]
  founded: string
  /** The first member founded the group. */
  members: PersonName[]
  invited?: PersonName[]
  chat: Line[]
}

/** Times are `DAYS_AGO HH:MM` or minutes ago. The messages of a chat are in chronological order. */
export const groups: GroupStory[] = [
  {
    name: 'Skylark Studio',
    about: 'Five people and an airship. We make small worlds that are nice to come back to.',
    color: [74, 129, 173],
    scene: ['#bfe0ee', '#fff3c9', '#8fb8cf', '#5b8fb0', '#2f5d86'],
    founded: '40 10:00',
    members: ['mira', 'jonas', 'tala', 'finn', 'suki'],
    chat: [
      [
        '4 09:12',
        'mira',
        'Good morning! The harbor has a name now: **Skylark Harbor**.',
        { '🎉': ['jonas', 'tala', 'finn'] },
      ],
      ['4 09:14', 'finn', 'Finally. I had it as `level_final_7` in all my notes.', { '😂': ['mira', 'tala', 'suki'] }],
      ['4 09:20', 'jonas', 'Renamed everywhere. The old saves still open.'],
      [
        '4 14:02',
        'tala',
        'First version of the dock music is in. It listens to the wind: the stronger it blows, the more strings you hear.',
      ],
      [
        '4 14:05',
        'mira',
        'Oh, this is _lovely_. I had it running for ten minutes and drew nothing.',
        { '❤️': ['tala'] },
      ],
      [
        '3 10:31',
        'jonas',
        'What is left before we open the doors:\n- the lobby on small windows\n- ropes that ||untie themselves||\n- a friendlier first minute',
      ],
      ['3 10:33', 'finn', 'The ropes are mine. They were never meant to be a feature.', { '👀': ['jonas'] }],
      [
        '3 10:40',
        'suki',
        'I can take the first minute. My sister has never held a controller, so she is perfect for it.',
        { '👍': ['mira', 'jonas', 'finn'] },
      ],
      [
        '3 17:48',
        'suki',
        'Notes from her visit:\n1. She waved at the gulls for three minutes\n2. She found the lighthouse without any sign\n3. She asked if she may come back tomorrow',
      ],
      ['3 17:50', 'mira', 'Number three goes on the wall.', { '❤️': ['suki', 'tala', 'jonas', 'finn'] }],
      ['2 11:05', 'finn', 'The ropes hold. I also moved the spawn points, so the first round should feel fairer.'],
      [
        '2 11:07',
        'jonas',
        '> I also moved the spawn points\nThat explains why I started inside the bakery.',
        { '😂': ['mira', 'finn', 'suki'] },
      ],
      ['2 11:09', 'finn', 'It is a _good_ bakery.'],
      [
        '1 09:41',
        'jonas',
        'The new build is up. @mira could you check the lobby on a small window?',
        { '👍': ['mira'] },
      ],
      [
        '1 09:58',
        'mira',
        'Looks good here. The airship hides the clock below 900 pixels, but honestly, who needs a clock in a harbor?',
      ],
      ['1 16:20', 'tala', 'Evening version of the music: same tune, fewer gulls.'],
      [
        '74',
        'suki',
        'Twelve people came in through the invitation link with the new build, and nobody started in the bakery.',
        { '🥳': ['mira', 'jonas', 'finn'], '🥐': ['finn'] },
      ],
      ['71', 'jonas', 'Steady, too. Not one dropped connection.'],
      ['22', 'tala', '@mira do we open on Friday, then?'],
      ['19', 'finn', 'I have a ribbon. And **very** large scissors.', { '✂️': ['suki', 'tala'] }],
    ],
  },
  {
    name: 'Sunday Film Club',
    about: 'One film a week, chosen by whoever brought the snacks.',
    color: [200, 84, 104],
    scene: ['#f6c9b0', '#fff0d6', '#dd8f8f', '#a85a78', '#5b3158'],
    founded: '90 19:00',
    members: ['suki', 'mira', 'tala', 'jonas'],
    chat: [
      ['6 18:10', 'suki', 'This week is mine: something old, slow and with a boat in it.'],
      ['6 18:12', 'jonas', 'So, like last time?', { '😄': ['tala', 'mira'] }],
      ['6 18:15', 'suki', 'Last time it was a _ship_.'],
      ['5 20:47', 'tala', 'That ending! I am still sitting on the floor.', { '😭': ['suki', 'mira'] }],
      ['5 20:52', 'mira', 'The snacks get **nine out of ten**. One point off for eating them before the titles.'],
      [
        '1 12:30',
        'tala',
        'My turn next. Pick one:\n1. The one with the clockmaker\n2. The one with the two dogs\n3. The one nobody understood',
      ],
      ['1 12:34', 'suki', 'Dogs.', { '🐶': ['mira', 'jonas', 'tala'] }],
      ['1 12:35', 'jonas', 'Dogs. But the third one afterwards, I nearly had it.'],
    ],
  },
  {
    name: 'Balcony Gardeners',
    about: 'Tomatoes, herbs and brave little lemon trees.',
    color: [58, 140, 98],
    scene: ['#d6ecc8', '#fff6c4', '#9cc98a', '#5f9f62', '#2d7350'],
    founded: '12 08:30',
    members: ['suki', 'finn'],
    invited: ['mira'],
    chat: [
      ['2 08:05', 'finn', 'The lemon tree has a leaf. **One leaf.**', { '🌱': ['suki'] }],
      ['2 08:30', 'suki', 'Turn it a little every day, or it grows towards the neighbours.'],
      ['1 19:15', 'finn', 'Two leaves.', { '🎉': ['suki'] }],
    ],
  },
]
