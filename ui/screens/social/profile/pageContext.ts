import { type Component, inject, type InjectionKey, provide, type Ref, ref, type ShallowRef, shallowRef } from 'vue'
import { LocatedError } from '#client/util/errors.ts'
import { useNavigation } from '#ui/kit/navigation/useNavigation.ts'
import type { ShownProfile } from '#ui/kit/profile/anyProfile.ts'
import type { ProfileHandler } from './profileHandler.ts'

interface ContentView {
  component: Component
  props: Record<string, unknown>
}
interface Options {
  asDialog: boolean
  close(): void
  /** Scrolling element. */
  pageEl: Readonly<Ref<HTMLElement | null>>
  handler: ProfileHandler
  profile: ShownProfile
}
/** Functions for the call-to-action component in a profile's ribbon. */
export interface CallToActionControls {
  close(): void
  setContentView(component: Component, props?: Record<string, unknown>): void
}
interface ProfilePageContext extends Omit<Options, 'pageEl'> {
  /** Replaces the page's content while it is set. */
  contentView: ShallowRef<ContentView | null>
  setContentView: CallToActionControls['setContentView']
  clearContentView(): void
  callToActionControls: CallToActionControls
  audit(): Promise<void>
  ribbonEl: ShallowRef<HTMLElement | null>
  setRibbonEl(el: HTMLElement | null): void
  /** Whether the ribbon is stuck at the top of the page. */
  ribbonStickied: Ref<boolean>
  onScroll(): void
}

/** Creates the state shared by the parts of a profile page. */
export function useProfilePageContext({ pageEl, ...options }: Options): ProfilePageContext {
  const { close, handler } = options
  const { navigateTo } = useNavigation()
  const contentView = shallowRef<ContentView | null>(null)
  const ribbonEl = shallowRef<HTMLElement | null>(null)
  const ribbonStickied = ref(false)
  const setContentView: CallToActionControls['setContentView'] = (component, props = {}) => {
    contentView.value = { component, props }
  }
  const top = (el: HTMLElement | null) => el?.getBoundingClientRect().top
  return {
    ...options,
    contentView,
    setContentView,
    clearContentView() {
      contentView.value = null
    },
    callToActionControls: { close, setContentView },
    async audit() {
      if (!handler.auditRoute) return
      await navigateTo(handler.auditRoute)
      close()
    },
    ribbonEl,
    setRibbonEl(el) {
      ribbonEl.value = el
    },
    ribbonStickied,
    onScroll: () =>
      void requestAnimationFrame(() => {
        ribbonStickied.value = ribbonEl.value !== null && top(ribbonEl.value) === top(pageEl.value)
      }),
  }
}

const KEY: InjectionKey<ProfilePageContext> = Symbol('ProfilePageContext')
export function provideProfilePageContext(options: Options) {
  const context = useProfilePageContext(options)
  provide(KEY, context)
  return context
}
export function injectProfilePageContext() {
  const context = inject(KEY, null)
  if (!context) throw new LocatedError('ProfilePageContext/injectProfilePageContext', 'No ProfilePageContext provided.')
  return context
}
