import { splitAtCommas } from './valueLists.ts'

interface TextShadow {
  offsetX: number
  offsetY: number
  blur: number
  color: string
}

const COLOR = /rgba?\([^)]*\)|#[\da-f]+|\b[a-z]+(?=\s|$)/i

export function parseTextShadow(text: string): TextShadow[] {
  if (!text || text === 'none') return []
  return splitAtCommas(text).flatMap(part => {
    const [offsetX, offsetY, blur = 0] = Array.from(part.matchAll(/(-?[\d.]+)px/g), ([, length]) => Number(length))
    if (offsetX === undefined || offsetY === undefined) return []
    return [{ offsetX, offsetY, blur, color: COLOR.exec(part)?.[0] ?? 'rgba(0,0,0,1)' }]
  })
}
