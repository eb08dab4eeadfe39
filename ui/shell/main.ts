import '#ui/styles/index.css'
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { provideRouter } from '#client/navigation/router.ts'
import { openSecrets } from '#client/session/secrets.ts'
import { findVault } from '#client/session/vaults.ts'
import { loadSettings } from '#client/settings.ts'
import { logError, logWarning } from '#client/util/errors.ts'
import { i18n } from '#ui/kit/i18n/i18n.ts'
import App from './App.vue'
import { browserBridge } from './browserBridge.ts'
import { createAppRouter } from './routes/router.ts'
import { startApplication } from './startApplication.ts'

const page = globalThis as { shellBridge?: typeof browserBridge }
page.shellBridge ??= browserBridge

await loadSettings().catch(logWarning)
await openSecrets(findVault()).catch(logError)

const router = createAppRouter()
provideRouter(router)
const app = createApp(App).use(createPinia()).use(router).use(i18n)
await router.isReady()
app.mount('#app')
startApplication().catch(() => {})
