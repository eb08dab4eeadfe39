import * as P from '#protocol'
import type { Matrix } from '../values/matrix.ts'
import { pixels } from '../values/units.ts'
import { layoutScene } from './layoutScene.ts'
import { buildSceneGraph } from './sceneGraph.ts'
import type { View } from './view.ts'

type Fields = P.TorvelRuntime.TorvelFields<P.Look.Display>

/** Creates a box for tests. */
export const box = (width: number, height: number, fields: Partial<Fields> = {}, ...children: P.Look.Display[]) =>
  new P.Look.Display({
    width: pixels(width),
    height: pixels(height),
    elements: new P.Look.Elements(children.map(child => P.Look.Element.Display(child))),
    ...fields,
  })

export function paddings(length: number) {
  const side = new P.Look.BorderStyle({ padding: pixels(length) })
  return new P.Look.Border({ top: side, right: side, bottom: side, left: side })
}

/** Builds the scene graph of a look. `node` finds a box by the child indexes on the path from the root. */
export function scene(root: P.Look.Display) {
  const graph = buildSceneGraph(root)
  const node = (...path: number[]) =>
    path.reduce((at, index) => at.getChildNodes(graph)[index]!, graph.nodeMap.get(graph.root!)!)
  const layout = (camera: Matrix = [1, 0, 0, 1, 0, 0], view: Partial<View> = {}) =>
    layoutScene(graph, { pixelRatio: 1, camera, width: 1000, height: 800, ...view })
  return { graph, node, layout }
}
