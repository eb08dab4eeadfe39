import { amber, at, blue, head, mascot, night, rose, violet } from './mascot.ts'

export const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><title>Mirevo</title>${content}</svg>`

const iconWith = (eyes?: [x: number, y: number, width: number, height: number]) =>
  svg(
    128,
    128,
    `<defs><linearGradient id="tile" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${violet}"/><stop offset="1" stop-color="#4f7fd0"/></linearGradient></defs><rect width="128" height="128" rx="32" fill="url(#tile)"/>${at(64, 67, 0.54, head('#fff', night, eyes))}`,
  )
export const icon = iconWith()
/** At 16 pixels, each eye is one pixel wide and two high. */
const smallIcon = iconWith([37, 9, 11, 18])

const light = (id: string, color: string, strength: number) =>
  `<radialGradient id="${id}"><stop stop-color="${color}" stop-opacity="${strength}"/><stop offset=".5" stop-color="${color}" stop-opacity="${strength * 0.42}"/><stop offset="1" stop-color="${color}" stop-opacity="0"/></radialGradient>`

/** Dark background with lights in the brand colors, 960 by 720 units. */
const art = `<defs>${light('violet', violet, 1)}${light('blue', blue, 0.85)}${light('rose', rose, 0.9)}${light('amber', amber, 0.7)}</defs>
<path fill="${night}" d="M0 0h960v720H0z"/>
<ellipse cx="140" cy="90" rx="560" ry="430" fill="url(#violet)"/><ellipse cx="900" cy="110" rx="500" ry="420" fill="url(#blue)"/>
<ellipse cx="850" cy="690" rx="520" ry="440" fill="url(#rose)"/><ellipse cx="90" cy="690" rx="430" ry="360" fill="url(#amber)"/>`

const neutral = '<path fill="#b9b4c9" d="M0 0h400v400H0z"/>'

const splash = `<clipPath id="card"><rect width="480" height="300" rx="28"/></clipPath><g clip-path="url(#card)"><g transform="scale(.5) translate(0 -60)">${art}</g>${at(240, 152, 0.95, mascot({ right: 128 }))}</g>`

/** Files are relative to `public/`. */
export const pictures: [file: string, width: number, height: number, drawing: string][] = [
  ['web/mascot.png', 600, 600, svg(240, 240, at(116, 118, 1.04, mascot({ right: 128 })))],
  ['web/splash-background.png', 960, 720, svg(960, 720, art)],
  ['web/splash.png', 480, 300, svg(480, 300, splash)],
  ['web/MirevoPlayStoreIcon.png', 512, 512, icon],
  ['web/anon.png', 400, 400, svg(400, 400, neutral + at(200, 262, 1.75, head('#f4f2f8', '#8f89a6')))],
  [
    'web/HubAnon3.png',
    400,
    400,
    svg(
      400,
      400,
      neutral +
        at(104, 178, 0.9, head('#d9d5e4'), -8) +
        at(296, 178, 0.9, head('#d9d5e4'), 8) +
        at(200, 286, 1.25, head('#f4f2f8', '#8f89a6')),
    ),
  ],
  [
    'web/CreationAnon.png',
    400,
    400,
    svg(
      400,
      400,
      `${neutral}<rect x="88" y="204" width="108" height="108" rx="22" fill="#f4f2f8"/><circle cx="258" cy="258" r="54" fill="#d9d5e4"/><path d="M200 106l42 70h-84Z" fill="#d9d5e4" stroke="#d9d5e4" stroke-width="24" stroke-linejoin="round"/>`,
    ),
  ],
  ...[16, 32, 128, 256, 512].map((size): [string, number, number, string] => [
    `icons/${size}.png`,
    size,
    size,
    size === 16 ? smallIcon : icon,
  ]),
]

/** Pictures that are also saved as SVG, which makes much smaller files. The server sends these instead. */
export const keptAsDrawn = ['web/mascot.png', 'web/splash-background.png', 'web/MirevoPlayStoreIcon.png']
