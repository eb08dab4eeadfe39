import { type InjectionKey, inject, provide } from 'vue'
import { LocatedError } from '#client/util/errors.ts'

/** A value that one component makes and everything inside it can ask for. */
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
