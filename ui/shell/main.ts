import '#ui/styles/index.css'
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { loadSecrets } from '#client/identity/secrets.ts'
import { findVault } from '#client/identity/vaults.ts'
import { provideRouter } from '#client/navigation/router.ts'
import { imageLoader } from '#client/requests/imageLoader.ts'
import { registerRouterPlugins } from '#client/session/tracking.ts'
import { loadSettings } from '#client/settings.ts'
import { useDraftStore } from '#client/stores/draft.ts'
import { logError, logWarning } from '#client/util/errors.ts'
import { config } from '#ui/kit/base/config.ts'
import { i18n } from '#ui/kit/i18n/i18n.ts'
import type { PhonePlugins } from '#ui/kit/platform/phone/plugins.ts'
import App from './App.vue'
import { productPictureUrl } from './urls.ts'
import { browserBridge } from './browserBridge.ts'
import { connectRouterPlugins, runHooksForFirstPage } from './routes/connectPlugins.ts'
import { startDeepLinkListener } from './routes/deepLinks.ts'
import { reloadOnMissingChunk } from './routes/missingChunks.ts'
import { createAppRouter } from './routes/router.ts'
import { connectScreenDialogs } from './screenDialogs.ts'
import { startApplication } from './startApplication.ts'

/** Objects that the surrounding program provides: the bridge of the desktop shell, or the plugins of a phone. */
const page = globalThis as { shellBridge?: typeof browserBridge; phonePlugins?: PhonePlugins }
page.shellBridge ??= browserBridge

/** A function, since top-level `await` would cause a deadlock: pages wait for this module, which waits for a page. */
async function openPage() {
  await loadSettings().catch(logWarning)
  await loadSecrets(findVault()).catch(logError)

  const appRouter = createAppRouter()
  provideRouter(appRouter)
  connectScreenDialogs()
  const app = createApp(App)
  if (config.UseErrorReporting)
    app.use((await import('./services/errorReporting.ts')).ErrorReportingPlugin, { router: appRouter })
  app.use(appRouter).use(i18n).use(createPinia())
  void useDraftStore().syncWithStorage()
  await appRouter.isReady()
  app.mount('#app')
  // Preload the picture of the offline notice, since it can't be loaded without a network.
  imageLoader.loadImage(productPictureUrl('MirevoPlayStoreIcon'))
  connectRouterPlugins(appRouter)
  app.runWithContext(reloadOnMissingChunk)
  registerRouterPlugins()
    .then(() => runHooksForFirstPage(appRouter))
    .catch(logError)
  if (page.phonePlugins) {
    const { startPhone } = await import('#ui/kit/platform/phone/startPhone.ts')
    startPhone(page.phonePlugins)
    startDeepLinkListener(page.phonePlugins.addresses)
  }
  if (config.UseSessionReplay) app.use((await import('./services/sessionReplay.ts')).SessionReplayPlugin)
  startApplication().catch(() => {})
}
void openPage()
