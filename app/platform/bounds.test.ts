import { expect, test } from 'vitest'
import { placeWithin } from './bounds.ts'

const FIRST = { x: 0, y: 0, width: 1920, height: 1080 }
const SECOND = { x: -1280, y: 200, width: 1280, height: 800 }
const SMALL = { x: 0, y: 24, width: 800, height: 456 }
const SIZE = { width: 1100, height: 800 }

test.each([
  ['inside the display', { x: 300, y: 50 }, [FIRST], { x: 300, y: 50 }],
  ['mostly beyond an edge', { x: -900, y: 1000 }, [FIRST], { x: 0, y: 280 }],
  ['with its title bar above the display', { x: 300, y: -40 }, [FIRST], { x: 300, y: 0 }],
  ['at fractions of pixels', { x: 300.4, y: 50.5, width: 1100.2 }, [FIRST], { x: 300, y: 51 }],
  ['on the second display', { x: -1200, y: 300 }, [FIRST, SECOND], { x: -1200, y: 200 }],
  ['on a disconnected display', { x: -1200, y: 300 }, [FIRST], {}],
  ['without a position', {}, [FIRST], {}],
  ['larger than the display', { x: 40, y: 40 }, [SMALL], { x: 0, y: 24, width: 800, height: 456 }],
  ['without any known display', { x: 40, y: 40 }, [], {}],
])('places a window %s', (_, given, areas, place) => {
  expect(placeWithin(areas, { ...SIZE, ...given })).toEqual({ ...SIZE, ...place })
})
