import { t } from '../i18n/i18n.ts'

/** The name of a control, for those who can't see whether it has a `NotificationBadge`. */
export const nameWithNews = (name: string, hasNews?: boolean | number) =>
  hasNews ? t('spoken.withNews', { name }) : name
