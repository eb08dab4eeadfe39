import { watch } from 'vue'
import { logError } from '#client/util/errors.ts'
import { eventBus } from '../../base/eventBus.ts'
import { useThemeStore } from '../../base/theme.ts'
import type { KeyboardPlugin } from './plugins.ts'

/** Tells the page how its soft keyboard moves, and gives the keyboard the page's colours. */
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
