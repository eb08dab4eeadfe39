import * as P from '#protocol'

type Unit = P.Look.Unit
type Units = readonly (Unit | undefined)[]

/** Four lengths of a box that often have the same value. */
interface LinkedLengths {
  label: string
  /** Labels of the four lengths, in the order in which they are shown, read and written. */
  parts: readonly string[]
  /** Indexes by precedence: when the lengths are linked, all get the first one that is set. */
  precedence: readonly number[]
  kind: 'corner' | 'side'
  congruentToggleTitle: string
  incongruentToggleTitle: string
  read(display: P.Look.Display): Units
  /** Lengths that aren't given stay unchanged. */
  write(display: P.Look.Display, units: Units): void
}

const CORNERS = ['topLeft', 'topRight', 'bottomLeft', 'bottomRight'] as const
const SIDES = ['top', 'left', 'bottom', 'right'] as const

const borderLength = (label: string, member: 'margin' | 'padding'): LinkedLengths => ({
  label,
  parts: ['Top', 'Left', 'Bottom', 'Right'],
  precedence: [0, 1, 3, 2],
  kind: 'side',
  congruentToggleTitle: 'Use Independent Sides',
  incongruentToggleTitle: 'Use Same Side',
  read: ({ border }) => SIDES.map(side => border?.[side]?.[member]),
  write(display, units) {
    const border = new P.Look.Border({ ...display.border })
    for (const [index, side] of SIDES.entries())
      if (units[index]) border[side] = new P.Look.BorderStyle({ ...border[side], [member]: units[index] })
    display.border = border
  },
})

export const LINKED_LENGTHS = {
  cornerCurvature: {
    label: 'Corner Curvature',
    parts: ['Top Left', 'Top Right', 'Bottom Left', 'Bottom Right'],
    precedence: [0, 1, 2, 3],
    kind: 'corner',
    congruentToggleTitle: 'Use Independent Corners',
    incongruentToggleTitle: 'Use Same Corners',
    read: ({ cornerCurvature }) => CORNERS.map(corner => cornerCurvature?.[corner]),
    write(display, units) {
      const curvature = new P.Look.CornerCurvature({ ...display.cornerCurvature })
      for (const [index, corner] of CORNERS.entries()) curvature[corner] = units[index] ?? curvature[corner]
      display.cornerCurvature = curvature
    },
  },
  margin: borderLength('Margin', 'margin'),
  padding: borderLength('Padding', 'padding'),
} satisfies Record<string, LinkedLengths>
