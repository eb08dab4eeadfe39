import type { JSONContent } from '@tiptap/core'
import { findAddress } from '../links.ts'
import { MarkName, NodeName } from '../model/names.ts'
import { markOf, withLink } from './linkTexts.ts'

interface Address {
  from: number
  to: number
  href: string
}

/** Texts with their places in the line, in which everything else counts as a blank. */
function placesOf(line: JSONContent[]) {
  let end = 0
  return line.map(node => {
    const from = end
    end += node.text?.length ?? 1
    return { node, from, to: end }
  })
}
type Place = ReturnType<typeof placesOf>[number]

/** Code is left alone, and so is a link that holds the whole address. */
function needsLink({ from, to }: Address, places: Place[]) {
  const held = places.filter(place => place.from < to && place.to > from).map(({ node }) => node)
  const hrefs = held.map(node => markOf(node, MarkName.Link)?.attrs?.href)
  return !held.some(node => markOf(node, MarkName.Code)) && (!hrefs[0] || hrefs.some(href => href !== hrefs[0]))
}

/** What the link has made alike is one text again. */
function joinAlike(line: JSONContent[]) {
  const joined: JSONContent[] = []
  for (const node of line) {
    const last = joined.at(-1)
    if (last?.text && node.text && JSON.stringify(last.marks) === JSON.stringify(node.marks)) last.text += node.text
    else joined.push({ ...node })
  }
  return joined
}

function linkLine(line: JSONContent[]) {
  const places = placesOf(line)
  const text = line.map(node => node.text ?? ' ').join('')
  const addresses = [...text.matchAll(/\S+/g)]
    .flatMap(({ 0: word, index }): Address[] => {
      const found = findAddress(word)
      return found ? [{ from: index + found.start, to: index + found.end, href: found.href }] : []
    })
    .filter(address => needsLink(address, places))
  if (!addresses.length) return line

  const cuts = addresses.flatMap(({ from, to }) => [from, to])
  const linked = places.flatMap(({ node, from, to }) => {
    if (!node.text) return node
    const ends = [from, ...cuts.filter(cut => cut > from && cut < to), to]
    return ends.slice(1).map((end, at) => {
      const begin = ends[at]!
      const piece = { ...node, text: text.slice(begin, end) }
      const address = addresses.find(address => address.from <= begin && address.to >= end)
      return address ? withLink(piece, address.href) : piece
    })
  })
  return joinAlike(linked)
}

/**
 * Makes links of the addresses that stand anywhere in a text. While one types, a blank must follow; the last word has
 * none, and what is added to an address later isn't part of its link.
 */
export function linkAddresses(node: JSONContent): JSONContent {
  if (!node.content || node.type === NodeName.CodeBlock) return node
  const isLine = node.content.some(({ type }) => type === NodeName.Text)
  return { ...node, content: isLine ? linkLine(node.content) : node.content.map(linkAddresses) }
}
