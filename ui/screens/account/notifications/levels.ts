import { NotificationLevel } from '#client/model/preferences.ts'
import { type TextKeyIn, t } from '#ui/kit/i18n/i18n.ts'

const level = (
  level: NotificationLevel,
  key: TextKeyIn<'modules.notificationPreferences.explanations', '.title'>,
  icon: string,
) => {
  const text = (part: 'title' | 'description') => t(`modules.notificationPreferences.explanations.${key}.${part}`)
  return { level, icon, title: text('title'), explanation: text('description') }
}

/** Notification levels, from none to the most noticeable. */
export const LEVELS = [
  level(NotificationLevel.None, 'none', 'eye-slash'),
  level(NotificationLevel.App, 'app', 'sidebar'),
  level(NotificationLevel.Device, 'device', 'mobile-screen'),
]
