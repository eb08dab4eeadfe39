import { reactive } from 'vue'

declare module '@vue/reactivity' {
  interface RefUnwrapBailTypes {
    container: KeyedContainer<any, any>
  }
}

interface ContainerOptions {
  /** Whether Vue tracks changes of the container. */
  reactive?: boolean
}

/** A map from keys to containers. A key remains when its container becomes empty. */
export abstract class KeyedContainer<K, Inner> {
  protected readonly map: Map<K, Inner>
  constructor(options: ContainerOptions = {}) {
    const map = new Map<K, Inner>()
    this.map = options.reactive ? (reactive(map) as Map<K, Inner>) : map
  }
  /** Tells Vue not to wrap this object in a proxy: only the inner map is reactive. */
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
