import * as P from '#protocol'
import { logError } from '../util/errors.ts'
import { pageStorage } from '../util/stored.ts'

const KEY = 'drafts'

function toText(element: P.Display.Element) {
  const buffer = new P.TorvelRuntime.Buffer()
  element.Write(buffer)
  const text = btoa(Array.from(buffer.toBytes(), byte => String.fromCharCode(byte)).join(''))
  buffer.release()
  return text
}
const fromText = (text: string) =>
  P.Display.Element.Read(
    new P.TorvelRuntime.Buffer(
      0,
      Uint8Array.from(atob(text), letter => letter.charCodeAt(0)),
    ),
  )

/** The drafts as this page stored them, by name. */
const written = new Map<string, string>()
const readTexts = () => new Map<string, string>(JSON.parse(pageStorage.get(KEY) ?? '[]'))
/** Those that this page found or stored. Whoever has signed in at another window meanwhile has drafts of their own. */
const own = new Set(undamagedTexts().keys())
function undamagedTexts() {
  try {
    return readTexts()
  } catch {
    return new Map<string, string>()
  }
}

/** What was being written when the page went, or was loaded anew for its next version. */
export function retrieveStoredDrafts(): Map<string, P.Display.Element> {
  try {
    const texts = [...readTexts()]
    for (const [name] of texts) own.add(name)
    return new Map(texts.map(([name, text]) => [name, fromText(text)]))
  } catch (error) {
    logError(error)
    pageStorage.remove(KEY)
    return new Map()
  }
}
/** Null forgets the draft. Those of other windows stay. */
export function storeDraft(name: string, draft: P.Display.Element | null) {
  try {
    const texts = readTexts()
    if (draft) {
      written.set(name, toText(draft))
      texts.set(name, written.get(name)!)
      own.add(name)
    } else if (!texts.delete(name)) return
    pageStorage.set(KEY, JSON.stringify([...texts]))
  } catch (error) {
    logError(error)
  }
}
/** A draft changes by itself when a picture in it has been uploaded. */
export function storeChangedDrafts(drafts: Iterable<[string, unknown]>) {
  for (const [name, draft] of drafts) {
    const isChanged = draft instanceof P.Display.Element && written.has(name) && written.get(name) !== toText(draft)
    if (isChanged) storeDraft(name, draft)
  }
}
export function forgetStoredDrafts() {
  const others = [...undamagedTexts()].filter(([name]) => !own.has(name))
  if (others.length) pageStorage.set(KEY, JSON.stringify(others))
  else pageStorage.remove(KEY)
}
