/**
 * A template for code. Its own indentation is taken away, a list becomes lines, and what is put in keeps the
 * indentation of its place.
 */
export function code(parts: TemplateStringsArray, ...values: (string | number | string[])[]) {
  const margin = /^\n *|/.exec(parts[0]!)![0]
  let text = ''
  for (const [at, part] of parts.entries()) {
    text += margin ? part.replaceAll(margin, '\n') : part
    const indent = /(?<=^|\n) *$/.exec(text)?.[0] ?? ''
    text += [values[at] ?? ''].flat().join('\n').replaceAll('\n', `\n${indent}`)
  }
  return text.trim()
}

/** The names that a module takes from others. */
export class Imports {
  private readonly files = new Map<string, Set<string>>()

  /** Notes `name`, `name as local` or `* as local` and returns what it is called here. */
  add(file: string, name: string) {
    const names = this.files.get(file) ?? new Set()
    this.files.set(file, names.add(name))
    return name.split(' ').at(-1)!
  }
  toString() {
    return [...this.files]
      .map(([file, names]) => `import ${listed([...names].sort().join(', '))} from '${file}'\n`)
      .sort()
      .join('')
  }
}

const listed = (names: string) => (names.startsWith('*') ? names : `{ ${names} }`)
