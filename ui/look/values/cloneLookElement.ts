import * as P from '#protocol'

/** Returns a deep copy of the element. */
export function cloneLookElement(element: P.Look.Element) {
  const buffer = new P.TorvelRuntime.Buffer()
  element.Write(buffer)
  const bytes = buffer.toBytes()
  buffer.release()
  return P.Look.Element.Read(new P.TorvelRuntime.Buffer(0, bytes))
}
