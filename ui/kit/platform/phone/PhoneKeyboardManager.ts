import { watch } from 'vue'
import { logError } from '#client/util/errors.ts'
import { eventBus } from '../../base/eventBus.ts'
import { useThemeStore } from '../../base/theme.ts'
import type { KeyboardPlugin } from './plugins.ts'

/** Forwards the events of the on-screen keyboard to the page, and adapts the keyboard to light or dark mode. */
export class PhoneKeyboardManager {
  constructor(keyboard: KeyboardPlugin) {
    keyboard.on('didHide', () => eventBus.emit('KEYBOARD_DID_HIDE')).catch(logError)
    keyboard.on('willHide', () => eventBus.emit('KEYBOARD_WILL_HIDE')).catch(logError)
    keyboard.on('willShow', shown => eventBus.emit('KEYBOARD_WILL_SHOW', shown)).catch(logError)
    keyboard
      .on('didShow', shown => {
        eventBus.emit('KEYBOARD_DID_SHOW', shown)
        document.activeElement?.scrollIntoView({ behavior: 'instant', block: 'nearest', inline: 'nearest' })
      })
      .catch(logError)
    const theme = useThemeStore()
    watch(
      () => theme.darkMode,
      dark => void keyboard.setStyle(dark ? 'dark' : 'light').catch(logError),
      { immediate: true },
    )
  }
}
