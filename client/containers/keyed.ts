import { reactive } from 'vue'

declare module '@vue/reactivity' {
  interface RefUnwrapBailTypes {
    container: KeyedContainer<any, any>
  }
}

interface ContainerOptions {
  /** Lets the page follow what changes. */
  reactive?: boolean
}

/** A map from keys to containers. A key stays when its container has become empty. */
export abstract class KeyedContainer<K, Inner> {
  protected readonly map: Map<K, Inner>
  constructor(options: ContainerOptions = {}) {
    const map = new Map<K, Inner>()
    this.map = options.reactive ? (reactive(map) as Map<K, Inner>) : map
  }
  /** Only the map itself is ever reactive. */
  get __v_skip() {
    return true
  }
  get size() {
    return this.map.size
  }
  entries(): [K, Inner][] {
    return [...this.map]
  }
  clear() {
    this.map.clear()
    return this
  }
}
