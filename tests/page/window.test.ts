/** Tests the built page in the shell's window, as `npm start` shows it. */
import { inject, test } from 'vitest'
import { PASSWORD, startTestServer } from '#server/testing.ts'
import { signIn } from './browser.ts'
import { startProgram, useProgramFolder } from '../shell/program.ts'

const folder = useProgramFolder()

test('a signed-in user stays signed in after a restart of the program', async () => {
  const server = await startTestServer()
  const { address } = await server.newPerson('Ada')
  const host = `127.0.0.1:${server.port}`
  const settings = {
    MIREVO_PAGE: inject('page'),
    MIREVO_WEB_HOST: host,
    MIREVO_ASSET_HOST: host,
    MIREVO_GIF_HOST: host,
    MIREVO_STATUS_ADDRESS: `${server.address}/statuses.json`,
  }
  const first = await startProgram(folder, settings)
  const page = await first.findPage('/signIn')
  await signIn(page, address, PASSWORD)
  await page.waitForURL('**/find')
  await first.stop()

  const second = await startProgram(folder, settings)
  const again = await second.findPage('/find')
  await again.getByRole('button', { name: 'More' }).waitFor()
  await second.stop()
  await server.close()
})
