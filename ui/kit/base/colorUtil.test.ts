import { expect, test } from 'vitest'
import * as P from '#protocol'
import { ColorUtil as C, exactHSL } from './colorUtil.ts'

const color = (red: number, green: number, blue: number) =>
  new P.Rgb.Color(new P.Rgb.Red(red), new P.Rgb.Green(green), new P.Rgb.Blue(blue))

test('converts between protocol colors and CSS colors', () => {
  expect(C.toRGB(color(10, 20, 30))).toBe('rgb(10, 20, 30)')
  expect(C.toRGB(color(10, 20, 30), 0.5)).toBe('rgba(10, 20, 30, 0.5)')
  expect(C.toRGB(C.toColor('rgba(255, 0, 0, 0.5)'))).toBe('rgb(255, 0, 0)')
  expect(C.toRGB(C.toColorFromHSLObject({ hue: 120, saturation: 100, luminosity: 50 }))).toBe('rgb(0, 255, 0)')
  expect(C.toHex(color(180, 180, 180))).toBe('#b4b4b4')
  expect(C.toHSLObject('#4a81ad')).toEqual({ hue: 206, saturation: 40, luminosity: 48 })
})

test('keeps a color when converting it to HSL and back', () => {
  const channels = [0, 1, 73, 100, 129, 150, 173, 200, 254, 255]
  for (const red of channels)
    for (const green of channels)
      for (const blue of channels) {
        const text = `rgb(${red}, ${green}, ${blue})`
        expect(C.toRGB(C.toColorFromHSLObject(exactHSL(text)))).toBe(text)
      }
})

test('mixes two colors by weight', () => {
  const ends = [0, 1].map(weight => C.toRGB(C.mix('#102030', '#ffffff', weight)))
  expect(ends).toEqual(['rgb(16, 32, 48)', 'rgb(255, 255, 255)'])
  expect(C.toRGB(C.toSafe('rgb(100, 200, 50)'))).toBe('rgb(80, 160, 40)')
})

test('uses black text on light colors only', () => {
  expect(['#FFFFFF', '#000000', '#b4b4b4', '#0e77c6'].map(C.getReadableColor)).toEqual([
    '#242424',
    '#FFFFFF',
    '#242424',
    '#FFFFFF',
  ])
  expect(C.hasBadContrast('#767676', '#ffffff')).toBe(false)
  expect(C.hasBadContrast('#777777', '#ffffff')).toBe(true)
})

test('treats colors as equal only if their texts are equal', () => {
  expect(C.isSameColor('#ffffff', 'rgb(255, 255, 255)')).toBe(false)
  expect(C.isSameColor(color(255, 255, 255), 'rgb(255, 255, 255)')).toBe(true)
  expect(C.isSameColor(null, '#fff')).toBe(false)
})
