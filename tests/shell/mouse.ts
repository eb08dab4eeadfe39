import { promisify } from 'node:util'
import x11 from 'x11'

const PRESS = 4
const RELEASE = 5
const MOVE = 6

/** Clicks at a point of the display in `DISPLAY`. */
export async function clickAt(x: number, y: number) {
  const { client, screen } = await promisify(x11.createClient)()
  const mouse = await promisify(client.require.bind(client))('xtest')
  mouse.FakeInput(MOVE, 0, 0, screen[0]!.root, x, y)
  for (const type of [PRESS, RELEASE]) mouse.FakeInput(type, 1, 0, screen[0]!.root, 0, 0)
  // The response to this request means that the display has processed all earlier ones.
  await promisify(client.InternAtom.bind(client, false))('_NET_CLIENT_LIST')
  client.terminate()
}
