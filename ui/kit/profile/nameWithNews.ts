import { t } from '../i18n/i18n.ts'

/** Returns the accessible name of a control, which mentions its `NotificationBadge`. */
export const nameWithNews = (name: string, hasNews?: boolean | number) =>
  hasNews ? t('spoken.withNews', { name }) : name
