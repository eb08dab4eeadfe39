import { pageStorage } from '#client/util/stored.ts'

export enum AppearanceMode {
  DarkMode = 0,
  LightMode = 1,
  UseDevice = 2,
}
type PreviewSize = 'small' | 'medium' | 'large'

interface Setting<T> {
  key: string
  /** Parses the stored text, which is null for a missing setting. */
  read(text: string | null): T
  write(value: T): string
}

const isStored = (text: string | null) => text !== null && text !== 'undefined' && text !== 'null'

const numberOr = <T extends number | null>(key: string, otherwise: T): Setting<T | number> => ({
  key,
  read: text => (text?.trim() && !Number.isNaN(Number(text)) ? Number(text) : otherwise),
  write: String,
})
const flag = (key: string, otherwise: boolean): Setting<boolean> => ({
  key,
  read: text => (text === null ? otherwise : text === 'true'),
  write: String,
})
const date = (key: string): Setting<Date> => ({
  key,
  read: text => new Date(text ?? 0),
  write: value => value.toISOString(),
})
const APPEARANCE = { [AppearanceMode.DarkMode]: 'dark', [AppearanceMode.LightMode]: 'light' }
const SIZES: PreviewSize[] = ['small', 'medium', 'large']

const settings = {
  Appearance: {
    key: 'appearance',
    read: text =>
      text === 'dark'
        ? AppearanceMode.DarkMode
        : text === 'light'
          ? AppearanceMode.LightMode
          : AppearanceMode.UseDevice,
    write: mode => APPEARANCE[mode as AppearanceMode.DarkMode] ?? 'device',
  } as Setting<AppearanceMode>,
  GridColumns: numberOr<number>('gridColumns', 12),
  GridGutterSize: numberOr<number>('gridGutterSize', 20),
  GridRows: numberOr<number>('gridRows', 12),
  LastSeenWhatsNew: date('lastSeenWhatsNew'),
  LastUpdateCheck: date('lastUpdateCheck'),
  GalleryPreviewSize: {
    key: 'galleryPreviewSize',
    read: text => SIZES.find(size => size === text) ?? 'medium',
    write: String,
  } as Setting<PreviewSize>,
  NavigationSize: numberOr<number | null>('navigationSize', null),
  QueryResultSize: numberOr<number>('queryResultSize', 50),
  ShowCatalogs: flag('showCatalogs', true),
  ShowChannels: flag('showChannels', true),
  ShowGrid: flag('showGrid', false),
  ShowProperties: flag('showProperties', true),
  ShowDeactivatedProfiles: flag('showDeactivatedProfiles', false),
  ShowNavigation: flag('showNavigation', true),
}
type Values = { [K in keyof typeof settings]: (typeof settings)[K] extends Setting<infer T> ? T : never }

/** The user's settings on this device. Each access reads or writes the page storage, without a cache. */
export const LocalSettings = {} as Values
for (const [name, { key, read, write }] of Object.entries(settings) as [string, Setting<unknown>][])
  Object.defineProperty(LocalSettings, name, {
    get() {
      const text = pageStorage.get(key)
      return read(isStored(text) ? text : null)
    },
    set: (value: unknown) => pageStorage.set(key, write(value)),
  })
