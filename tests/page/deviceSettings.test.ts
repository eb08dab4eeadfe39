import { expect, test } from 'vitest'
import { signIn, useSite } from './browser.ts'

const site = useSite({ empty: false })

test('settings of the device are kept after a reload and at the next sign-in', async () => {
  const page = await site.open('/signIn')
  const enter = async () => {
    await signIn(page, 'tala@mirevo.test', 'mirevo-1')
    await page.locator('.app-wrapper').waitFor()
  }
  await enter()
  await page.goto('/settings')
  const toggle = (name: string) => page.getByRole('switch', { name })
  const scheme = (name: string) => page.getByRole('button', { name })
  const expectSettings = async () => {
    await toggle('Neutral colors').waitFor()
    const switches = ['Neutral colors', 'Experience lists', 'Tabs'].map(name => toggle(name).isChecked())
    expect(await Promise.all(switches)).toEqual([true, false, false])
    expect(await scheme('Dark Mode').getAttribute('aria-pressed')).toBe('true')
    expect(await page.evaluate(() => document.body.dataset.darkMode)).toBe('true')
  }
  expect(await toggle('Voice rooms').count()).toBe(0)
  await toggle('Neutral colors').click()
  await toggle('Tabs').click()
  await scheme('Dark Mode').click()
  await expectSettings()

  await page.reload()
  await expectSettings()

  await page.getByRole('button', { name: 'More' }).click()
  await page.getByText('Sign Out').click()
  await page.waitForURL('**/signIn')
  await enter()
  await page.goto('/settings')
  await expectSettings()

  await scheme('Use Device Theme').click()
  await page.emulateMedia({ colorScheme: 'light' })
  await expect.poll(() => page.evaluate(() => document.body.dataset.darkMode)).toBe('false')
  expect(page.consoleErrors).toEqual([])
})

test('text follows the font size of the browser, and names, messages and the navigation still fit a narrow window', async () => {
  const page = await site.open('/signIn')
  const letters = () => page.getByLabel(/^Email/).evaluate(field => parseFloat(getComputedStyle(field).fontSize))
  const usual = await letters()
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('Page.setFontSizes', { fontSizes: { standard: 24 } })
  expect(await letters()).toBe(usual * 1.5)

  await page.setViewportSize({ width: 390, height: 800 })
  await signIn(page, 'finn@mirevo.test', 'mirevo-1')
  await page.locator('.app-wrapper').waitFor()
  for (const path of ['/groups/1/members', '/groups/1/chat']) {
    await page.goto(path)
    const name = page.getByRole('button', { name: 'Jonas Reed', exact: true }).last()
    expect(await name.evaluate(el => el.scrollWidth - el.clientWidth)).toBe(0)
  }
  await page.setViewportSize({ width: 320, height: 800 })
  const more = await page.getByRole('button', { name: 'Go to More' }).boundingBox()
  expect(more!.x + more!.width).toBeLessThanOrEqual(320)
  const ownMessage = await page.locator('.message--me > .message__content').last().boundingBox()
  expect(ownMessage!.width).toBeGreaterThan(160)
})
