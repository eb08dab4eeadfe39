/** A page with examples of all components, for development. It includes every `NAME.show.vue` automatically. */
import '#ui/styles/index.css'
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { provideRouter } from '#client/navigation/router.ts'
import { loadSettings } from '#client/settings.ts'
import { logWarning } from '#client/util/errors.ts'
import { i18n } from '#ui/kit/i18n/i18n.ts'
import { connectScreenDialogs } from '#ui/shell/screenDialogs.ts'
import Showcase from './Showcase.vue'

await loadSettings().catch(logWarning)
const router = createRouter({
  history: createMemoryHistory(),
  routes: [{ path: '/:any(.*)*', name: 'anywhere', component: { render: () => null } }],
})
provideRouter(router)
connectScreenDialogs()
createApp(Showcase).use(createPinia()).use(router).use(i18n).mount('#app')
