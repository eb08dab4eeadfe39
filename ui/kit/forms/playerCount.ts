import { clamp } from '@vueuse/core'
import * as P from '#protocol'

export const FEWEST_PLAYERS = 1
export const MOST_PLAYERS = 20

type Kind = P.Variant.PlayerCount['is']
/** The exact number or the minimum, and the maximum. */
type PlayerNumbers = [number, number]

export function playerNumbers(count: P.Variant.PlayerCount): PlayerNumbers {
  if (count.IsOfKind('Exact')) return [count.value.value, count.value.value]
  if (!count.IsOfKind('Range')) return [FEWEST_PLAYERS, FEWEST_PLAYERS]
  const { min, max } = count.value
  return [min?.value ?? FEWEST_PLAYERS, max?.value ?? min?.value ?? MOST_PLAYERS]
}

const between = (value: number, min: number) => new P.TorvelRuntime.TorvelUint16(clamp(value, min, MOST_PLAYERS))

export function toPlayerCount(kind: Kind, [first, second]: PlayerNumbers) {
  if (kind === 'Any') return P.Variant.PlayerCount.Any()
  const min = between(first, FEWEST_PLAYERS)
  return kind === 'Exact'
    ? P.Variant.PlayerCount.Exact(min)
    : P.Variant.PlayerCount.Range(new P.Variant.PlayerCountRange({ min, max: between(second, min.value) }))
}
