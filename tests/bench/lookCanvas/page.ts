/** Opens the look editor with 1,000 boxes, every third with a text. */
import '#ui/styles/index.css'
import { createPinia } from 'pinia'
import { createApp, h } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { provideRouter } from '#client/navigation/router.ts'
import * as P from '#protocol'
import { i18n } from '#ui/kit/i18n/i18n.ts'
import TorvelRenderer from '#ui/look/TorvelRenderer.vue'
import { percentage, pixels } from '#ui/look/values/units.ts'

const BOXES = 1000
const COLUMNS = 40
const WORDS = 'some words that stand in a box of the look and wrap into lines'.split(' ')

function text(box: number) {
  const words = Array.from({ length: 12 }, (_, word) => WORDS[(box * 7 + word * 5) % WORDS.length])
  const line = P.Look.Element.Text(new P.TorvelRuntime.TorvelString(words.join(' ')))
  return P.Look.Element.Block(new P.Look.Elements([line]))
}
function box(_: unknown, index: number) {
  const hasText = index % 3 === 0
  const { Red, Green, Blue, Opacity } = P.Look
  const color = new P.Look.Color(
    new Red((index * 7) % 256),
    new Green((index * 3) % 256),
    new Blue(180),
    new Opacity(100),
  )
  return P.Look.Element.Display(
    new P.Look.Display({
      x: pixels((index % COLUMNS) * 20),
      y: pixels(Math.floor(index / COLUMNS) * 28),
      width: pixels(hasText ? 100 : 20),
      height: pixels(hasText ? 60 : 28),
      background: P.Look.Background.Solid(color),
      elements: hasText ? new P.Look.Elements([text(index)]) : undefined,
    }),
  )
}
const rootDisplay = new P.Look.Display({
  width: percentage(100),
  height: percentage(100),
  elements: new P.Look.Elements(Array.from({ length: BOXES }, box)),
})

const router = createRouter({
  history: createMemoryHistory(),
  routes: [{ path: '/:any(.*)*', name: 'anywhere', component: { render: () => null } }],
})
provideRouter(router)
createApp({ render: () => h(TorvelRenderer, { rootDisplay }) })
  .use(createPinia())
  .use(router)
  .use(i18n)
  .mount('#app')
