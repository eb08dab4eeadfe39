export async function readFileAsDataUrl(file: Blob) {
  if (!globalThis.FileReader)
    return `data:${file.type};base64,${Buffer.from(await file.arrayBuffer()).toString('base64')}`
  return new Promise<string>((fulfil, fail) => {
    const reader = new FileReader()
    reader.onload = () => fulfil(reader.result as string)
    reader.onerror = () => fail(reader.error)
    reader.readAsDataURL(file)
  })
}
