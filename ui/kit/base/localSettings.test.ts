import { beforeEach, expect, test } from 'vitest'
import { AppearanceMode, LocalSettings } from './localSettings.ts'

beforeEach(() => localStorage.clear())

test('returns the default for a missing or invalid setting', () => {
  expect(LocalSettings.Appearance).toBe(AppearanceMode.UseDevice)
  expect(LocalSettings.LastSeenWhatsNew).toEqual(new Date(0))
  expect(LocalSettings.NavigationSize).toBeNull()
  for (const text of ['null', 'undefined', 'abc']) {
    localStorage.setItem('gridColumns', text)
    localStorage.setItem('galleryPreviewSize', text)
    expect([LocalSettings.GridColumns, LocalSettings.GalleryPreviewSize]).toEqual([12, 'medium'])
  }
})

test('stores settings as text and reads them again', () => {
  const date = new Date('2027-01-01T10:00:00.123Z')
  LocalSettings.Appearance = AppearanceMode.DarkMode
  LocalSettings.ShowCatalogs = false
  LocalSettings.NavigationSize = 320
  LocalSettings.LastSeenWhatsNew = date
  expect({ ...localStorage }).toMatchObject({
    appearance: 'dark',
    showCatalogs: 'false',
    navigationSize: '320',
    lastSeenWhatsNew: '2027-01-01T10:00:00.123Z',
  })
  expect(LocalSettings.ShowCatalogs).toBe(false)
  expect(LocalSettings.LastSeenWhatsNew).toEqual(date)
})
