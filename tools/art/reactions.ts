import { amber, at, blue, green, mascot, night, rose, SHEET, violet } from './mascot.ts'

/** Draws a frame of a looping animation. `t` runs from 0 to 1, and both ends look the same. */
type Reaction = (t: number) => string

const sin = (t: number) => Math.sin(t * 2 * Math.PI)
const cos = (t: number) => Math.cos(t * 2 * Math.PI)
/** Returns the height of a bouncing ball, from 0 to 1. */
const hop = (t: number) => Math.abs(Math.sin(t * Math.PI))
const part = (t: number) => t - Math.floor(t)
const blinks = (t: number) => (t > 0.86 && t < 0.94 ? 'closed' : 'open')

const tile = (color: string, content: string) => `<path d="M0 0h200v200H0z" fill="${color}"/>${content}`
const ground = (width = 60, x = 100) =>
  `<ellipse cx="${x}" cy="181" rx="${width}" ry="7" fill="${night}" opacity=".16"/>`
const dot = (x: number, y: number, r: number, color: string, opacity = 1) =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${color}" opacity="${opacity}"/>`
const many = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, i) => draw(i)).join('')
/** Returns a position between 0 and `range` that looks random but is always the same for an index. */
const scatter = (index: number, range: number) => ((index * 0.618034 + 0.13) % 1) * range

const HEART = 'M0 26C-44-2-30-34-10-30C-4-29 0-24 0-20C0-24 4-29 10-30C30-34 44-2 0 26Z'
const star = (x: number, y: number, size: number, opacity = 1) =>
  at(x, y, size, `<path d="M0-10Q1-1 10 0Q1 1 0 10Q-1 1-10 0Q-1-1 0-10Z" fill="#fff" opacity="${opacity}"/>`)

export const reactions: Record<string, Reaction> = {
  wave: t =>
    tile(blue, ground() + at(96, 110, 0.74, mascot({ right: 128 + 24 * sin(2 * t), eyes: blinks(t) }), 2.5 * sin(t))),

  cat: t => {
    const fur = '#f3b565'
    const stripes = `<g fill="none" stroke="#c9782f" stroke-width="8" stroke-linecap="round"><path d="M0-38v18M-17-36l3 14M17-36l-3 14M-80 38l17-3M-74 54l16-6M80 38l-17-3M74 54l-16-6"/></g><path d="M-51-68l-11 30 24-8ZM51-68l11 30-24-8Z" fill="${rose}" stroke="${rose}" stroke-width="7" stroke-linejoin="round" opacity=".55"/>`
    const whiskers = `<path d="M-40 12l-34-5M-40 20l-34 5M40 12l34-5M40 20l34 5" stroke="#fff" stroke-width="3" stroke-linecap="round"/>`
    const tail = `<path d="M148 158Q${186 + 4 * sin(t)} 156 ${176 + 8 * sin(t)} ${112 - 4 * cos(t)}" fill="none" stroke="${fur}" stroke-width="14" stroke-linecap="round"/>`
    return tile(
      '#7a6bb0',
      ground() + tail + at(94, 110, 0.74, mascot({ fur, marks: stripes, mouth: 'cat', eyes: blinks(t) }) + whiskers),
    )
  },

  party: t => {
    const colors = [amber, '#fff', blue, green, violet]
    const confetti = many(22, i => {
      const y = part(t + scatter(i * 3, 1)) * 230 - 15
      return `<rect x="-4" y="-2.5" width="8" height="5" rx="1.5" fill="${colors[i % 5]}" transform="translate(${scatter(i, 200) + 5 * sin(t + i / 5)} ${y}) rotate(${360 * t + i * 47})"/>`
    })
    const hat = `<path d="M-25-46L0-112L25-46Q0-36-25-46Z" fill="${amber}" stroke="${amber}" stroke-width="5" stroke-linejoin="round"/><path d="M-17-66q17 9 34 0M-9-87q9 5 18 0" stroke="#fff" stroke-width="7" fill="none"/><circle cy="-115" r="10" fill="#fff"/>`
    const body = mascot({ left: 128 + 14 * sin(2 * t), right: 128 - 14 * sin(2 * t), mouth: 'laugh', eyes: 'happy' })
    return tile(rose, confetti + ground(60 - 14 * hop(2 * t)) + at(100, 122 - 14 * hop(2 * t), 0.66, body + hat))
  },

  rocket: t => {
    const stars = many(14, i => {
      const way = part(t * (1 + (i % 2)) + scatter(i * 5, 1)) * 240 - 20
      return `<path d="M${scatter(i, 200)} ${way}v${i % 2 ? 16 : 7}" stroke="#fff" stroke-width="2.5" stroke-linecap="round" opacity="${i % 2 ? 0.7 : 0.35}"/>`
    })
    const flame = 1 + 0.16 * sin(4 * t)
    const rocket = `<g transform="translate(0 62) scale(1 ${flame})"><path d="M-17 0C-22 26-6 34 0 56C6 34 22 26 17 0Z" fill="${amber}"/><path d="M-8 0C-10 14-3 20 0 32C3 20 10 14 8 0Z" fill="#fff2c9"/></g>
<path d="M-32 24Q-60 38-56 70L-26 58ZM32 24Q60 38 56 70L26 58Z" fill="${rose}"/><path d="M0-88C34-62 44-8 28 62H-28C-44-8-34-62 0-88Z" fill="#f4f2f8"/><path d="M0-88C13-78 22-64 28-47H-28C-22-64-13-78 0-88Z" fill="${rose}"/><circle cy="-4" r="25" fill="${violet}"/><clipPath id="window"><circle cy="-4" r="20"/></clipPath><circle cy="-4" r="20" fill="${blue}"/><g clip-path="url(#window)">${at(0, 2, 0.215, mascot({ eyes: blinks(t), mouth: 'laugh', arms: false }))}</g>`
    return tile(night, stars + at(100 + 2 * sin(2 * t), 98 + 4 * sin(t), 0.9, rocket, 8 + 2 * sin(t)))
  },

  heart: t => {
    const beat = 1 + 0.13 * hop(2 * t) ** 3
    const rising = many(7, i => {
      const way = part(t + i / 7)
      const x = 18 + scatter(i, 164) + 5 * sin(t + i / 3)
      return at(
        x,
        195 - 190 * way,
        0.32 + 0.1 * (i % 3),
        `<path d="${HEART}" fill="#fff" opacity="${0.75 * Math.sin(way * Math.PI)}"/>`,
      )
    })
    const held = at(
      0,
      56,
      1.15 * beat,
      `<path d="${HEART}" fill="#e0405f"/><path d="M-17-14q2-7 9-7" fill="none" stroke="#fff" stroke-width="4" stroke-linecap="round" opacity=".7"/>`,
    )
    return tile(
      '#f0a3ae',
      rising + ground() + at(100, 108, 0.74, mascot({ eyes: 'happy', face: [0, -10], left: 8, right: 8 }) + held),
    )
  },

  rain: t => {
    const drops = many(20, i => {
      const y = part(t * (1 + (i % 2)) + scatter(i * 3, 1)) * 230 - 20
      const x = scatter(i, 200)
      const dry = x > 34 && x < 166 && y > 46
      return dry
        ? ''
        : `<path d="M${x} ${y}l-2 11" stroke="#dcebf7" stroke-width="3" stroke-linecap="round" opacity=".85"/>`
    })
    const umbrella = `<path d="M0 8V-158" stroke="${night}" stroke-width="6" stroke-linecap="round"/><path d="M-99-112C-92-182 92-182 99-112Q82-128 66-112Q50-128 33-112Q17-128 0-112Q-17-128-33-112Q-50-128-66-112Q-82-128-99-112Z" fill="${amber}" stroke="${amber}" stroke-width="4" stroke-linejoin="round"/>`
    const body = mascot({ mouth: 'small', eyes: blinks(t), face: [0, 4], right: 112 })
    return tile('#5b7c9d', drops + ground() + at(92, 126, 0.62, body + at(108, 34, 1, umbrella, -24), 1.5 * sin(t)))
  },

  dance: t => {
    const lean = sin(t)
    const lights = many(
      3,
      i =>
        `<path d="M${40 + i * 60} -10L${10 + i * 60 + 34 * sin(t + i / 3)} 210h60Z" fill="${[rose, amber, blue][i]}" opacity=".3"/>`,
    )
    const notes = many(3, i => {
      const way = part(t + i / 3)
      return at(
        i % 2 ? 176 : 24,
        130 - 100 * way,
        0.9,
        `<path d="M-4 8V-14L12-18V4" fill="none" stroke="#fff" stroke-width="4" stroke-linejoin="round" opacity="${Math.sin(way * Math.PI)}"/><g fill="#fff" opacity="${Math.sin(way * Math.PI)}"><circle cx="-8" cy="9" r="6"/><circle cx="8" cy="5" r="6"/></g>`,
        8 * sin(t + i / 2),
      )
    })
    const body = mascot({
      left: 80 + 60 * lean,
      right: 80 - 60 * lean,
      mouth: 'laugh',
      eyes: 'happy',
      face: [7 * lean, 0],
    })
    return tile(violet, lights + notes + ground() + at(100 + 12 * lean, 114 - 9 * hop(2 * t), 0.7, body, 11 * lean))
  },

  yes: t => {
    const nod = 9 * sin(2 * t)
    const badge = at(
      158,
      48,
      0.95 + 0.08 * sin(2 * t),
      `<circle r="25" fill="#fff"/><path d="M-11 1l8 8 14-16" fill="none" stroke="#4d8a23" stroke-width="7" stroke-linecap="round" stroke-linejoin="round"/>`,
    )
    return tile(green, ground() + at(92, 112, 0.74, mascot({ face: [0, nod], eyes: 'happy', mouth: 'laugh' })) + badge)
  },

  no: t => {
    const shake = 15 * sin(2 * t)
    const badge = at(
      158,
      48,
      1,
      `<circle r="25" fill="#fff"/><path d="M-9-9L9 9M9-9L-9 9" stroke="#c23a54" stroke-width="7" stroke-linecap="round"/>`,
      5 * sin(2 * t),
    )
    return tile(
      rose,
      ground() + at(92, 112, 0.74, mascot({ face: [shake, 0], eyes: 'closed', mouth: 'small' }), shake / 6) + badge,
    )
  },

  coffee: t => {
    const steam = many(3, i => {
      const way = part(t + i / 3)
      const x = -13 + i * 13
      return `<path d="M${x} ${-26 - 34 * way}q7-7 0-14t0-14" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" opacity="${0.85 * Math.sin(way * Math.PI)}"/>`
    })
    const cup = `<path d="M24-10c24-6 24 28-2 24" fill="none" stroke="${rose}" stroke-width="8"/><path d="M-28-20H28V8Q28 28 8 28H-8Q-28 28-28 8Z" fill="${rose}" stroke="${rose}" stroke-width="4" stroke-linejoin="round"/><path d="M-26-20H26" stroke="#5a3327" stroke-width="6" stroke-linecap="round"/>${at(0, 5, 0.26, `<path d="${HEART}" fill="#fff"/>`)}`
    const body = mascot({ face: [6, 2 * sin(t)], eyes: 'happy', right: 62 })
    return tile('#b98a63', ground() + at(78, 112, 0.7, body) + at(153, 134, 0.8, steam + cup))
  },

  sun: t => {
    const rays = many(
      12,
      i =>
        `<path d="M0-106V${-122 - 7 * sin(t + i / 2)}" stroke="#fff3cf" stroke-width="13" stroke-linecap="round" transform="rotate(${30 * (i + t)})"/>`,
    )
    const glasses = `<path d="M-56-8H56" stroke="${night}" stroke-width="6"/><path d="M-54-8H-8Q-8 22-31 22T-54-8ZM54-8H8Q8 22 31 22T54-8Z" fill="${night}" stroke="${night}" stroke-width="5" stroke-linejoin="round"/><path d="M-43 2l9-7M19 2l9-7" stroke="#fff" stroke-width="4" stroke-linecap="round" opacity=".7"/>`
    const body = mascot({ feet: false, arms: false, face: [0, 6], fur: '#ffd978' })
    return tile('#74b4e0', at(100, 100, 0.6, rays) + at(100, 102, 0.56, body + glasses, 4 * sin(t)))
  },

  ghost: t => {
    const stars = many(9, i =>
      star(scatter(i, 200), 10 + scatter(i * 4, 150), 0.5 + (i % 3) / 5, 0.35 + 0.3 * sin(t + i / 4)),
    )
    const moon = dot(158, 42, 22, '#f6e3b4') + dot(149, 36, 19, night)
    const body = mascot({ outline: SHEET, feet: false, left: 100 + 12 * sin(t), right: 100 - 12 * sin(t), mouth: 'oh' })
    return tile(
      night,
      stars + moon + ground(46 + 6 * sin(t)) + at(92 + 5 * cos(t), 104 + 8 * sin(t), 0.68, body, 3 * cos(t)),
    )
  },
}
