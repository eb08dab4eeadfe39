import { t } from '../i18n/i18n.ts'

/** Returns the accessible name of a control, which mentions its `NotificationBadge`. */
export const accessibleName = (name: string, hasNotifications?: boolean | number) =>
  hasNotifications ? t('screenReader.withNotifications', { name }) : name
