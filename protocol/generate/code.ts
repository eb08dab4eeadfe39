/**
 * Template tag for generated code. Removes the template's own indentation, joins arrays with line breaks, and indents
 * inserted values to match their position.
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

/** The imports of a generated module. */
export class Imports {
  private readonly files = new Map<string, Set<string>>()

  /** Adds an import of `name`, `name as local` or `* as local`, and returns the local name. */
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
