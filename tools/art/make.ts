/** Creates all pictures and sounds in `public/`: `npx tsx tools/art/make.ts`. Needs img2webp. */
import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { chromium } from 'playwright-core'
import { findChromium } from '#app/platform/chromium/findChromium.mjs'
import { icon, keptAsDrawn, pictures, svg } from './pictures.ts'
import { reactions } from './reactions.ts'
import { chime } from './sound.ts'

const PUBLIC = join(import.meta.dirname, '../../public')
const FRAMES = 28
const FRAME_MS = 60
const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()

async function draw(drawing: string, width: number, height: number) {
  await page.setViewportSize({ width, height })
  await page.setContent(`<style>*{margin:0}svg{display:block;width:100vw;height:100vh}</style>${drawing}`)
  return page.screenshot({ omitBackground: true })
}

function save(file: string, content: string | Uint8Array) {
  mkdirSync(dirname(join(PUBLIC, file)), { recursive: true })
  writeFileSync(join(PUBLIC, file), content)
}

save('icon.svg', icon)
save('web/notification.wav', chime())
for (const [file, width, height, drawing] of pictures) {
  save(file, await draw(drawing, width, height))
  if (!keptAsDrawn.includes(file)) continue
  // To replace the PNG, the SVG needs a size and has to stretch.
  const size = `width="${width}" height="${height}" preserveAspectRatio="none"`
  save(file.replace('.png', '.svg'), drawing.replace('<svg', `<svg ${size}`))
}

const frames = mkdtempSync(join(tmpdir(), 'art-'))
for (const [id, reaction] of Object.entries(reactions)) {
  const files: string[] = []
  for (let frame = 0; frame < FRAMES; frame++) {
    files.push(join(frames, `${frame}.png`))
    writeFileSync(files[frame]!, await draw(svg(200, 200, reaction(frame / FRAMES)), 200, 200))
  }
  const result = join(frames, 'result.webp')
  execFileSync(
    'img2webp',
    ['-loop', '0', '-mixed', '-d', `${FRAME_MS}`, '-q', '80', '-m', '6', ...files, '-o', result],
    { stdio: 'pipe' },
  )
  save(`media/${id}/200w.webp`, readFileSync(result))
}
rmSync(frames, { recursive: true })
await browser.close()
