import { type InjectionKey, inject, provide } from 'vue'
import { LocatedError } from '#client/util/errors.ts'

/** Creates functions to provide a value in a component and inject it into its descendants. */
export function createInjectionContext<Options, Context extends object>(
  name: string,
  create: (options: Options) => Context,
) {
  const key: InjectionKey<Context> = Symbol(`ContextInjectionKey:${name}`)
  const maybeInjectContext = () => inject(key, null)
  return {
    provideContext(options: Options) {
      const context = create(options)
      provide(key, context)
      return context
    },
    injectContext() {
      const context = maybeInjectContext()
      if (!context) throw new LocatedError(`injectContext:${name}`, 'No context was provided.')
      return context
    },
    maybeInjectContext,
  }
}
