/** The five brand colors and their dark background. */
export const violet = '#852f95'
export const blue = '#60a2d6'
export const green = '#87be58'
export const amber = '#e8a545'
export const rose = '#da576e'
export const night = '#241a45'

/** Outline of the mascot, 180 units wide and centered on the origin. Its two ears form the M of the name. */
export const BODY =
  'M0-50C15-50 21-60 29-73C39-90 60-89 66-70C73-47 90-28 90 10C90 58 52 82 0 82S-90 58-90 10C-90-28-73-47-66-70C-60-89-39-90-29-73C-21-60-15-50 0-50Z'
/** Outline of the mascot as a ghost, with a wavy hem. */
export const SHEET =
  'M0-50C15-50 21-60 29-73C39-90 60-89 66-70C73-47 90-28 90 10V74C90 92 72 92 60 80S36 68 28 80S-8 92-20 80S-48 68-56 80S-90 92-90 74V10C-90-28-73-47-66-70C-60-89-39-90-29-73C-21-60-15-50 0-50Z'

const EYES = {
  open: (x: number) =>
    `<ellipse cx="${x}" cy="2" rx="8" ry="10.5" fill="${night}"/><circle cx="${x + 2.6}" cy="-2.4" r="2.9" fill="#fff"/>`,
  closed: (x: number) => `<path d="M${x - 9} 3q9 7 18 0" ${LINE}/>`,
  happy: (x: number) => `<path d="M${x - 9} 5q9-12 18 0" ${LINE}/>`,
}
const LINE = `fill="none" stroke="${night}" stroke-width="4.6" stroke-linecap="round" stroke-linejoin="round"`
const MOUTHS = {
  smile: `<path d="M-11 17q11 11 22 0" ${LINE}/>`,
  laugh: `<path d="M-13 16h26c0 22-26 22-26 0Z" fill="${night}" stroke="${night}" stroke-width="3" stroke-linejoin="round"/><path d="M-7 27c4-4 10-4 14 0c-4 5-10 5-14 0Z" fill="${rose}"/>`,
  small: `<path d="M-6 20h12" ${LINE}/>`,
  oh: `<ellipse cy="24" rx="7.5" ry="9.5" fill="${night}"/>`,
  cat: `<path d="M-13 17q6.5 9 13 0q6.5 9 13 0" ${LINE}/><path d="M-5 10h10l-5 6Z" fill="${rose}" stroke="${rose}" stroke-width="3" stroke-linejoin="round"/>`,
}

interface Pose {
  eyes?: keyof typeof EYES
  mouth?: keyof typeof MOUTHS
  /** Offset of the face, for a turned head. */
  face?: [x: number, y: number]
  arms?: boolean
  /** Angle to which an arm is raised, in degrees. */
  left?: number
  right?: number
  feet?: boolean
  outline?: string
  fur?: string
  /** SVG to draw on the body, below the face. */
  marks?: string
}

/** Colored lights on the body. Their positions are fractions of its size. */
const LIGHTS: [color: string, x: number, y: number, strength: number][] = [
  [amber, 0.02, 0.2, 0.42],
  [blue, 1, 0.4, 0.5],
  [rose, 0.85, 1.05, 0.45],
  [violet, 0.08, 1, 0.5],
]
const lights = LIGHTS.map(
  ([color, x, y, strength], index) =>
    `<radialGradient id="light${index}" cx="${x}" cy="${y}" r=".7"><stop stop-color="${color}" stop-opacity="${strength}"/><stop offset=".35" stop-color="${color}" stop-opacity="${strength * 0.6}"/><stop offset=".7" stop-color="${color}" stop-opacity="${strength * 0.14}"/><stop offset="1" stop-color="${color}" stop-opacity="0"/></radialGradient>`,
)

const arm = (side: 1 | -1, angle: number, fur: string) =>
  `<g transform="translate(${side * 80} 24) rotate(${-side * angle})"><path d="M0 0V32" stroke="${fur}" stroke-width="23" stroke-linecap="round"/></g>`

/** Returns the mascot as SVG, about 200 units high and centered on the origin. */
export function mascot(pose: Pose = {}) {
  const {
    eyes = 'open',
    mouth = 'smile',
    face = [0, 0],
    left = 20,
    right = 20,
    arms = true,
    feet = true,
    outline = BODY,
  } = pose
  const fur = pose.fur ?? '#fff'
  const shade = pose.fur ?? '#ded6ee'
  // Blue and violet light would turn colored fur gray.
  const shining = pose.fur ? [0, 2] : [0, 1, 2, 3]
  return `<defs>${lights.join('')}</defs>
${feet ? `<path d="M-34 80v6M34 80v6" stroke="${shade}" stroke-width="27" stroke-linecap="round"/>` : ''}
${arms ? arm(-1, left, shade) + arm(1, right, shade) : ''}
<path d="${outline}" fill="${fur}"/>
${shining.map(index => `<path d="${outline}" fill="url(#light${index})"/>`).join('')}
${pose.marks ?? ''}
<g transform="translate(${face[0]} ${face[1]})">
<g fill="${rose}" opacity=".38"><ellipse cx="-50" cy="19" rx="11" ry="7.5"/><ellipse cx="50" cy="19" rx="11" ry="7.5"/></g>
${EYES[eyes](-30)}${EYES[eyes](30)}${MOUTHS[mouth]}
</g>`
}

/** Returns the mascot's head in one color, for icons and placeholder pictures. */
export const head = (fill: string, eyes = fill, [x, y, width, height] = [30, 8, 10, 14]) =>
  `<path d="${BODY}" fill="${fill}"/><g fill="${eyes}"><ellipse cx="-${x}" cy="${y}" rx="${width}" ry="${height}"/><ellipse cx="${x}" cy="${y}" rx="${width}" ry="${height}"/></g>`

export const at = (x: number, y: number, scale: number, content: string, turn = 0) =>
  `<g transform="translate(${round(x)} ${round(y)}) rotate(${round(turn)}) scale(${round(scale)})">${content}</g>`

const round = (value: number) => Math.round(value * 1000) / 1000
