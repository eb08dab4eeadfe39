import { describe, expect, it } from 'vitest'
import { computed, reactive } from 'vue'
import { ArrayMap } from './arrayMap.ts'
import { LazyMap } from './lazyMap.ts'
import { NestedMap } from './nestedMap.ts'
import { SetMap } from './setMap.ts'

describe('ArrayMap', () => {
  it('does not store the list that getArray returns for a missing key', () => {
    const map = new ArrayMap<string, number>()
    map.getArray('a').push(1)
    expect(map.size).toBe(0)
    map.pushToArray('a', 2)
    map.unshiftToArray('a', 1)
    map.pushToArray('b', 3)
    expect([...map]).toEqual([
      ['a', 1],
      ['a', 2],
      ['b', 3],
    ])
    expect([map.size, map.totalSize, map.lengthOf('c')]).toEqual([2, 3, 0])
  })
  it('keeps a key whose list has become empty', () => {
    const map = new ArrayMap<string, number>()
    map.pushToArray('a', 1)
    expect(map.removeElement('a', n => n > 1)).toBe(false)
    expect(map.removeElement('a', 1)).toBe(true)
    expect([map.size, map.shiftFromArray('a'), map.popFromArray('b')]).toEqual([1, null, null])
  })
})

it('SetMap stores each element once and keeps a key whose set has become empty', () => {
  const map = new SetMap<number, string>().addToSet(1, 'a').addToSet(1, 'a')
  map.getSet(2).add('b')
  expect([map.size, map.sizeOf(1), map.deleteFromSet(2, 'b'), map.deleteFromSet(1, 'a'), map.size]).toEqual([
    1,
    1,
    false,
    true,
    1,
  ])
})

it('NestedMap returns null for missing entries, sorts its keys and leaves its entries out of JSON', () => {
  const map = new NestedMap<number, number, string>().set(2, 1, 'b').set(1, 5, 'a').set(2, 0, 'c')
  expect([map.get(1, 1), map.get(3, 1), map.getSubMap(3), map.hasSubValue(2, 0)]).toEqual([null, null, null, true])
  map.getSubMap(3, true).set(1, 'lost')
  map.sortTopLevel((a, b) => a - b)
  expect([...map.toIterableValues()]).toEqual(['a', 'b', 'c'])
  expect(JSON.stringify(map)).toBe('{"value":""}')
})

it('reactive containers track changes of their inner values, also inside a reactive object', () => {
  const held = reactive({
    lists: new ArrayMap<number, number>({ reactive: true }),
    sets: new SetMap<number, number>({ reactive: true }),
    maps: new NestedMap<number, number, { read: boolean }>({ reactive: true }),
  })
  const seen = computed(() => [held.lists.lengthOf(1), held.sets.sizeOf(1), held.maps.get(1, 1)?.read])
  expect(seen.value).toEqual([0, 0, undefined])
  held.lists.pushToArray(1, 7)
  held.sets.addToSet(1, 7)
  held.maps.set(1, 1, { read: false })
  expect(seen.value).toEqual([1, 1, false])
  held.lists.ensureArray(1).push(8)
  held.maps.get(1, 1)!.read = true
  expect(seen.value).toEqual([2, 1, true])
})

it('LazyMap creates a value once, on first access, and updates computed values that depend on it', () => {
  const map = reactive(new LazyMap<number, { name: string }>()) as LazyMap<number, { name: string }>
  const created: string[] = []
  const factory = (name: string) => () => {
    created.push(name)
    return { name }
  }
  const awaited = computed(() => map.get(1)?.name)
  expect(awaited.value).toBeUndefined()
  map.setFactory(1, factory('early'))
  map.setFactory(1, factory('Ada'))
  map.setFactory(2, factory('Ben'))
  expect([map.size, map.getIfCreated(1), created]).toEqual([2, undefined, []])
  expect([awaited.value, map.getIfCreated(1), created]).toEqual(['Ada', { name: 'Ada' }, ['Ada']])
  map.get(1)!.name = 'Ann'
  expect([awaited.value, Array.from(map.values(), ({ name }) => name)]).toEqual(['Ann', ['Ann', 'Ben']])
})
