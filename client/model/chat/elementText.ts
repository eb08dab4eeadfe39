import * as P from '#protocol'

/** Encodes rich text as a string, for the page's storage. */
export function toStoredText(element: P.Display.Element): string {
  const buffer = new P.TorvelRuntime.Buffer()
  element.Write(buffer)
  const text = btoa(Array.from(buffer.toBytes(), byte => String.fromCharCode(byte)).join(''))
  buffer.release()
  return text
}
export const fromStoredText = (text: string): P.Display.Element =>
  P.Display.Element.Read(
    new P.TorvelRuntime.Buffer(
      0,
      Uint8Array.from(atob(text), letter => letter.charCodeAt(0)),
    ),
  )
