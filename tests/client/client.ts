/** Runs the client against the real server. A process has only one client socket, so each test file has one client. */
import { createPinia, setActivePinia } from 'pinia'
import { createMemoryHistory, createRouter, type RouteRecordRaw } from 'vue-router'
import { retrieveStoredRequester } from '#client/identity/requesterStorage.ts'
import { loadSecrets, type Vault } from '#client/identity/secrets.ts'
import { provideRouter } from '#client/navigation/router.ts'
import type { VisitedRoute } from '#client/navigation/routes.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { useConnectionStore } from '#client/session/connection.ts'
import { useInitializationStore } from '#client/session/initialization.ts'
import { socketConnection } from '#client/session/socket.ts'
import { useStreamingStore } from '#client/session/streaming.ts'
import { updateSettings } from '#client/settings.ts'
import { useRouteStore } from '#client/stores/route.ts'
import { type AnyId, idValue } from '#client/util/ids.ts'
import { PASSWORD, type TestServer } from '#server/testing.ts'

const route = (name: string, path: string, requiresAuth = true): RouteRecordRaw => ({
  name,
  path,
  component: {},
  meta: { requiresAuth },
})
const routes = [
  route('guest:signIn', '/signIn', false),
  route('guest:retry', '/retry', false),
  route('guest:mustActivate', '/mustActivate', false),
  route('account:find', '/find'),
  route('account:friends', '/friends'),
  route('account:notifications', '/notifications'),
  route('group:groups', '/groups'),
  route('group:chat', '/groups/:group/chat'),
  route('group:members', '/groups/:group/members'),
]

/** Creates an in-memory replacement for the desktop shell's secret store. */
function testVault(secrets: Record<string, string> = {}): Vault & { secrets: Record<string, string> } {
  return {
    secrets,
    load: async () => ({ ...secrets }),
    async save(name, secret) {
      if (secret === null) delete secrets[name]
      else secrets[name] = secret
    },
  }
}

/** Starts the client as a page does: creates the stores, opens a route and the socket, and resumes the session. */
export async function openClient(server: Pick<TestServer, 'port'>, { vault = testVault(), path = '/find' } = {}) {
  const host = `127.0.0.1:${server.port}`
  updateSettings({ webHost: host, assetHost: host, secure: false })
  await loadSecrets(vault)
  const router = createRouter({ history: createMemoryHistory(), routes })
  provideRouter(router)
  setActivePinia(createPinia())
  await router.push(path)
  useConnectionStore().$reset()
  useStreamingStore().hasBooted = false
  socketConnection.start({ onConnect() {}, onDisconnect: () => void useConnectionStore().reconnect() })
  await useInitializationStore().initializeApp(retrieveStoredRequester(), true, false)
  return { router, vault }
}

/** Opens a client and signs a new user in. `otherDevice` is the same user on a second device. */
export async function openClientOf(server: TestServer, name: string) {
  const otherDevice = await server.newPerson(name)
  const client = await openClient(server, { path: '/signIn' })
  await useAuthStore().signIn(otherDevice.address, PASSWORD)
  return { ...client, otherDevice }
}

/** Sets the current route in the store, as if the page had opened it. */
export const setRoute = (name: string, params = {}) =>
  useRouteStore().setRoute({ name, params, query: {}, meta: {} } as unknown as VisitedRoute)
export const setChatRoute = (groupId: AnyId) => setRoute('group:chat', { group: String(idValue(groupId)) })

/** Closes the client. Call this before closing the server, or the client tries to reconnect. */
export function closeClient() {
  useConnectionStore().isPaused = true
  useStreamingStore().$reset()
  socketConnection.stop()
}
