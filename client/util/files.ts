export function readFileAsDataUrl(file: Blob) {
  return new Promise<string>((fulfil, fail) => {
    const reader = new FileReader()
    reader.onload = () => fulfil(reader.result as string)
    reader.onerror = () => fail(reader.error)
    reader.readAsDataURL(file)
  })
}
