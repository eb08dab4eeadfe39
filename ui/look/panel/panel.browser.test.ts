import '#ui/styles/index.css'
import { nextTick } from 'vue'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import * as P from '#protocol'
import { degrees, percentage, pixels } from '../values/units.ts'
import { fraction } from './layout/gridDimension.ts'
import AppearanceSection from './sections/AppearanceSection.vue'
import LayoutSection from './sections/LayoutSection.vue'
import TransformSection from './sections/TransformSection.vue'
import { edit } from './testing.ts'

// Narrow windows show drawers instead of menus.
beforeEach(() => page.viewport(1200, 900))

const { Border, BorderStyle, CornerCurvature, DisplayKind, GridDimension } = P.Look

const field = (label: string) => page.getByRole('textbox', { name: label, exact: true })
const group = (label: string) => page.getByRole('group', { name: label, exact: true })
async function choose(menu: string, option: string) {
  await page.getByRole('combobox', { name: menu, exact: true }).click()
  await page.getByRole('option', { name: option, exact: true }).click()
}

test('each key press is applied within the limits, and typed text is kept when the box changes', async () => {
  const { display, change } = await edit(LayoutSection, new P.Look.Display({ height: percentage(40) }))
  await userEvent.click(field('Width'))
  await userEvent.keyboard('1')
  expect(display.width).toEqual(pixels(1))
  await userEvent.keyboard('2')
  change(() => (display.x = pixels(7)))
  await nextTick()
  await userEvent.keyboard('34567')
  expect(display).toMatchObject({ width: pixels(65_535), height: percentage(40), x: pixels(7) })
  await expect.element(field('X Position')).toHaveValue('7')
  await userEvent.fill(field('Height'), '250')
  expect(display.height).toEqual(percentage(100))

  const unit = page.getByRole('button', { name: 'Unit: %' })
  await unit.click()
  await page.getByRole('menuitem', { name: 'px' }).click()
  expect(display.height).toEqual(pixels(10))
})

test('a box keeps its size when the field for it is left empty or at 0', async () => {
  const { display } = await edit(LayoutSection, new P.Look.Display({ width: pixels(80), x: pixels(7) }))
  await userEvent.fill(field('Width'), '')
  await userEvent.fill(field('X Position'), '')
  expect(display).toMatchObject({ width: pixels(80), x: pixels(0) })
  await expect.element(field('Width')).toHaveValue('80')
  // This also applies when the digits are deleted one by one.
  await userEvent.click(field('Width'))
  await userEvent.keyboard('{End}{Backspace}')
  expect(display.width).toEqual(pixels(8))
  await userEvent.keyboard('{Backspace}')
  await expect.element(field('Width')).toHaveValue('0')
  await userEvent.click(field('Height'))
  expect(display.width).toEqual(pixels(80))
  await userEvent.fill(field('Width'), '10')
  expect(display.width).toEqual(pixels(10))
})

test('margins can be set together or separately, without changing the rest of the border', async () => {
  const left = { padding: pixels(3), thickness: pixels(1) }
  const { display } = await edit(
    LayoutSection,
    new P.Look.Display({ border: new Border({ left: new BorderStyle(left) }) }),
  )
  const margins = () => ['top', 'left', 'bottom', 'right'].map(side => display.border?.[side as 'top']?.margin)
  await userEvent.fill(field('Margin'), '5')
  expect(margins()).toEqual([5, 5, 5, 5].map(pixels))
  await page.getByRole('button', { name: 'Use Independent Sides' }).first().click()
  await userEvent.fill(group('Margin').getByRole('textbox', { name: 'Left' }), '8')
  expect(margins()).toEqual([5, 8, 5, 5].map(pixels))
  expect(display.border!.left).toMatchObject(left)
  await group('Margin').getByRole('button', { name: 'Use Same Side' }).click()
  expect(margins()).toEqual([5, 5, 5, 5].map(pixels))
  expect(display.border!.left).toMatchObject(left)
  // Different paddings are shown in separate fields.
  await expect.element(group('Padding').getByRole('textbox', { name: 'Left' })).toHaveValue('3')
})

test('a grid keeps at least one column, and a track keeps its length when its kind changes', async () => {
  const { display } = await edit(LayoutSection)
  const columns = () => (display.displayKind!.value as P.Look.Grid).columns!.values
  await choose('Layout Kind', 'Grid')
  expect(columns()).toEqual([fraction(1)])
  const deleting = page.getByRole('button', { name: 'Delete' })
  await expect.element(deleting.first()).toBeDisabled()
  await page.getByRole('button', { name: 'Add Column' }).click()
  expect(columns()).toEqual([fraction(1), fraction(1)])
  await choose('Column 2 Kind', 'Unit')
  await userEvent.fill(field('Column 2 Size'), '30')
  await choose('Column 2 Kind', 'Auto Fit')
  expect(columns()[1]).toEqual(GridDimension.AutoFit(pixels(30)))
  await deleting.first().click()
  expect(columns()).toEqual([GridDimension.AutoFit(pixels(30))])
  await expect.element(deleting.first()).toBeDisabled()
  await choose('Layout Kind', 'Flex')
  await choose('Vertical Alignment', 'Space Evenly')
  expect(display.displayKind).toEqual(
    DisplayKind.Flex(
      new P.Look.Flex({ alignment: new P.Look.Alignment({ vertical: P.Look.AlignmentPosition.Evenly() }) }),
    ),
  )
})

test('the first edit creates a complete shadow, and linked corners get the first value that is set', async () => {
  const cornerCurvature = new CornerCurvature({ topRight: pixels(12) })
  const { display } = await edit(AppearanceSection, new P.Look.Display({ cornerCurvature }))
  await userEvent.fill(field('Blur Radius'), '8')
  expect(display.boxShadow).toMatchObject({ blurRadius: pixels(8), xOffset: pixels(0), yOffset: pixels(0) })
  await page.getByRole('button', { name: 'Use Same Corners' }).click()
  expect(Object.values(display.cornerCurvature!)).toEqual([12, 12, 12, 12].map(pixels))
  await userEvent.fill(field('Opacity'), '40')
  expect(display.transform).toEqual(new P.Look.Transform({ opacity: new P.Look.Opacity(40) }))
})

test('an angle can be set by pointer and by keyboard, and wraps around at the top', async () => {
  const { display } = await edit(TransformSection)
  const rotation = () => display.transform?.rotation
  const dial = page.getByRole('spinbutton', { name: 'Rotation' })
  const { left, top, width, height } = dial.element().getBoundingClientRect()
  const point = (type: string, x: number, y: number, shiftKey = false) =>
    dial.element().dispatchEvent(
      new PointerEvent(type, {
        bubbles: true,
        clientX: left + width / 2 + x,
        clientY: top + height / 2 + y,
        pointerId: 1,
        shiftKey,
      }),
    )
  point('pointerdown', 0, 0)
  point('pointermove', 50, 0)
  await expect.poll(rotation).toEqual(degrees(90))
  point('pointermove', 50, -51, true)
  await expect.poll(rotation).toEqual(degrees(30))
  point('pointerup', 50, -51, true)

  dial.element().focus()
  await userEvent.keyboard('{Home}{ArrowDown}')
  expect(rotation()).toEqual(degrees(359))
  await expect.element(dial).toHaveAttribute('aria-valuenow', '359')
  await page.getByRole('button', { name: 'Rotate 90º Right' }).click()
  expect(rotation()).toEqual(degrees(89))
  await page.getByRole('button', { name: 'Quick Values' }).click()
  await page.getByRole('menuitem', { name: '270º' }).click()
  expect(rotation()).toEqual(degrees(270))
})
