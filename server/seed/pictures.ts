import * as P from '#protocol'
import type { Call } from '../calls/handler.ts'
import { create } from '../creatables/change.ts'

const svg = (width: number, height: number, drawing: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${drawing}</svg>`

export interface Looks {
  wall: string
  skin: string
  hair: string
  shirt: string
  long?: boolean
}

/** Returns a simple portrait as SVG. */
export const portrait = ({ wall, skin, hair, shirt, long }: Looks) =>
  svg(
    400,
    400,
    `<path fill="${wall}" d="M0 0h400v400H0z"/>
    ${long ? `<path fill="${hair}" d="M98 180a102 102 0 0 1 204 0v120a40 40 0 0 1-40 40H138a40 40 0 0 1-40-40z"/>` : ''}
    <path fill="${shirt}" d="M60 400a140 110 0 0 1 280 0z"/>
    <path fill="${skin}" d="M172 230h56v66a28 28 0 0 1-56 0z"/>
    <ellipse cx="200" cy="186" rx="76" ry="86" fill="${skin}"/>
    <path fill="${hair}" d="M118 186c-8-70 34-104 86-104s88 36 78 104c-12-26-24-42-38-52-30 22-76 30-104 20-10 8-18 18-22 32z"/>
    <g fill="#2b2b33"><circle cx="172" cy="194" r="7"/><circle cx="228" cy="194" r="7"/></g>
    <path fill="none" stroke="#2b2b33" stroke-width="6" stroke-linecap="round" d="M178 230q22 18 44 0"/>`,
  )

/** Returns a landscape as SVG. Its colors are those of the sky, the sun and the hills from far to near. */
export const landscape = ([sky, sun, far, middle, near]: readonly string[], width = 1200, height = 400) => {
  const hill = (color: string | undefined, level: number, swing: number) => {
    const top = height * level
    const rise = height * swing
    return `<path fill="${color}" d="M0 ${top}C${width * 0.2} ${top - rise} ${width * 0.35} ${top - rise} ${width * 0.5} ${top}S${width * 0.8} ${top + rise} ${width} ${top - rise / 2}V${height}H0z"/>`
  }
  return svg(
    width,
    height,
    `<path fill="${sky}" d="M0 0h${width}v${height}H0z"/>
    <circle cx="${width * 0.72}" cy="${height * 0.36}" r="${height * 0.17}" fill="${sun}"/>
    ${hill(far, 0.58, 0.16)}${hill(middle, 0.74, -0.12)}${hill(near, 0.88, 0.1)}`,
  )
}

/** Stores a picture as if its owner had uploaded it. Returns the UUID by which profiles refer to it. */
export function addPicture(call: Call, creator: P.Auth.Creator, name: string, drawing: string) {
  const { Asset, AssetChange, AssetKind, Image, Vector } = P.Asset
  const asset = new Asset({ creator, name: new P.Common.Name(name), kind: AssetKind.Image(Image.Vector(Vector.Svg())) })
  create(call, 'Asset', AssetChange.Create(asset))
  call.data.pictures.put(asset.uuid!.value, { type: 'image/svg+xml', bytes: Buffer.from(drawing) })
  return new P.Common.Uuid(asset.uuid!.value)
}
