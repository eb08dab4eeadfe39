import type * as P from '#protocol'
import { ColorUtil } from '#ui/kit/base/colorUtil.ts'
import { animationProgress } from '../values/easing.ts'
import { TimingFunction } from '../values/kinds.ts'
import { interpolateUnit } from '../values/units.ts'
import type { AnimatedValues, Corners, Sides } from './animatedValues.ts'
import type { SceneGraph } from './sceneGraph.ts'
import type { SceneNode } from './sceneNode.ts'

interface Pair<Value> {
  from: Value
  to: Value
}
type Units = Partial<Record<string, Pair<P.Look.Unit>>>
interface AnimatedPairs {
  backgroundColor?: Pair<string>
  cornerCurvature?: Partial<Corners<Pair<P.Look.Unit>>>
  height?: Pair<P.Look.Unit>
  margin?: Partial<Sides<Pair<P.Look.Unit>>>
  opacity?: Pair<number>
  padding?: Partial<Sides<Pair<P.Look.Unit>>>
  rotation?: Pair<number>
  scale?: Pair<number>
  width?: Pair<P.Look.Unit>
}
export interface AnimationConfig extends AnimatedPairs {
  durationInMS: number
  timingFunction?: TimingFunction
}
interface Animation {
  nodeId: string
  start: number
  end: number
  timingFunction: TimingFunction
  pairs: AnimatedPairs
}

const between = ({ from, to }: Pair<number>, progress: number) => from + (to - from) * progress

/** Interpolates lengths, except those whose unit changes. */
function unitsBetween(pairs: Units, progress: number) {
  const units: Record<string, P.Look.Unit> = {}
  for (const [name, pair] of Object.entries(pairs)) {
    const unit = pair && interpolateUnit(pair.from, pair.to, progress)
    if (unit) units[name] = unit
  }
  return units
}

function valuesAt({ backgroundColor, ...pairs }: AnimatedPairs, progress: number) {
  const { width, height } = pairs
  const values: AnimatedValues = unitsBetween({ width, height }, progress)
  if (backgroundColor) values.backgroundColor = ColorUtil.mix(backgroundColor.from, backgroundColor.to, progress)
  for (const name of ['cornerCurvature', 'margin', 'padding'] as const)
    if (pairs[name]) values[name] = unitsBetween(pairs[name], progress)
  for (const name of ['opacity', 'rotation', 'scale'] as const)
    if (pairs[name]) values[name] = between(pairs[name], progress)
  return values
}

/** Runs the animations of a look, at most one for each box. */
export function useAnimations() {
  const activeAnimations = new Map<string, Animation>()

  const hasActiveAnimation = (nodeId: string) => activeAnimations.has(nodeId)

  function continueAnimation({ nodeId }: SceneNode, time: number): AnimatedValues | null {
    const animation = activeAnimations.get(nodeId)
    if (!animation) {
      console.warn('Attempted to continue non-existent animation.')
      return null
    }
    if (time >= animation.end) activeAnimations.delete(nodeId)
    return valuesAt(animation.pairs, animationProgress(animation, time))
  }
  function startAnimation(node: SceneNode, config: AnimationConfig, time: number) {
    const { durationInMS, timingFunction = TimingFunction.Linear, ...pairs } = config
    const { nodeId } = node
    activeAnimations.set(nodeId, { nodeId, start: time, end: time + durationInMS, timingFunction, pairs })
    return continueAnimation(node, time)
  }
  /** Updates the animated values of all boxes. Must be called before their layout. */
  function animate({ nodeMap }: SceneGraph, time: number) {
    for (const nodeId of activeAnimations.keys()) if (!nodeMap.has(nodeId)) activeAnimations.delete(nodeId)
    for (const node of nodeMap.values()) {
      const config = hasActiveAnimation(node.nodeId) ? null : node.getAnimationConfig()
      const values = hasActiveAnimation(node.nodeId)
        ? continueAnimation(node, time)
        : config && startAnimation(node, config, time)
      if (values || node.animatedValues) node.isDirty = true
      node.animatedValues = values
    }
  }
  return { activeAnimations, animate, continueAnimation, hasActiveAnimation, startAnimation }
}
