import { type InjectionKey, inject, provide } from 'vue'

/** Tracks which nodes of an editor are still loading their data. */
export class NodeLoadingTracker {
  loaders = new Set<string>()
  /** Called each time all nodes have loaded. */
  onLoaded: () => void
  constructor(onLoaded: () => void) {
    this.onLoaded = onLoaded
  }
  static generateLoaderKey() {
    return `${Date.now()}${Math.random().toString(36).slice(2)}`
  }
  get isLoading() {
    return this.loaders.size > 0
  }
  addLoader() {
    const key = NodeLoadingTracker.generateLoaderKey()
    this.loaders.add(key)
    return key
  }
  removeLoader(key: string) {
    if (this.loaders.delete(key) && !this.isLoading) this.onLoaded()
  }
}

export const NODE_CONTEXT_KEY: InjectionKey<NodeLoadingTracker> = Symbol('NODE_CONTEXT_KEY')

export function provideNodeLoadingTracker({ onLoaded }: { onLoaded(): void }) {
  const tracker = new NodeLoadingTracker(onLoaded)
  provide(NODE_CONTEXT_KEY, tracker)
  return tracker
}
/** Returns null outside an editor. */
export const injectNodeLoadingTracker = () => inject(NODE_CONTEXT_KEY, null)
