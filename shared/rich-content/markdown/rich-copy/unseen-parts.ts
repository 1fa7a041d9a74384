import { placeholderTags } from '@quendal/rich-content/tag-names'
import { type MarkdownNode, plainTextOf } from '../markdown-tree'
import { readBlocks } from '../parse-markdown'
import { answerProcessor, drawnPlaces } from './drawn-places'
import { allFound, between, type Change, holdsWords, joined, meet, type Place, placeOf, within } from './places'
import { heldFormula } from './unseen-in-formula'
import { found, unseenSyntax } from './unseen-syntax'

/** Their signs are drawn even around nothing, and lines that they share with others have to keep them. */
const FRAMES = new Set(['html', 'list', 'listItem', 'blockquote', 'containerDirective'])
/** The name of a box and the way back from a note are drawn without anything that stands in these. */
const SIGNED = new Set(['containerDirective', 'footnoteDefinition'])
/** What stands for something is drawn by itself, but not within a drawing. */
const isFrame = ({ type, value = '' }: MarkdownNode) => FRAMES.has(type) && !placeholderTags()(value)

const isReference = ({ type }: MarkdownNode) => type.endsWith('Reference')
/** By which a text refers to an address or a note. */
const nameOf = ({ type, identifier = '' }: MarkdownNode) => `${type.startsWith('footnote') ? '^' : ''}${identifier}`

/** It calls itself for no level, as a text can nest deeper than calls can. */
function withAllBelow(nodes: readonly MarkdownNode[]): MarkdownNode[] {
  const all = [...nodes]
  for (const { children = [] } of all) for (const child of children) all.push(child)
  return all
}

const DEFINED_NAME = /(?<=^\[)(?:\\.|[^\\\]])+(?=\]:)/s
const REFERRED_NAME = /(?<=\]\[)(?:\\.|[^\\[\]])+(?=\]$)/s

/** Numbers in the place of names that stand behind other words, where nobody reads them. A sentence could be one. */
function withoutSentences(definitions: readonly MarkdownNode[], references: readonly MarkdownNode[], text: string) {
  const taken = new Set(text.match(/(?<=\[)\d+(?=\])/g))
  const shown = new Set(references.filter(({ referenceType }) => referenceType !== 'full').map(nameOf))
  const numbers = new Map<string, string>()
  for (const definition of definitions) {
    const name = nameOf(definition)
    if (!/\s/.test(name) || shown.has(name)) continue
    let number = numbers.size + 1
    while (taken.has(String(number))) number++
    taken.add(String(number))
    numbers.set(name, String(number))
  }
  const renamed = (pattern: RegExp) => (node: MarkdownNode) => {
    const number = numbers.get(nameOf(node))
    return number ? found(pattern, text, placeOf(node)).map((place): Change => ({ ...place, text: number })) : []
  }
  return [...definitions.flatMap(renamed(DEFINED_NAME)), ...references.flatMap(renamed(REFERRED_NAME))]
}

/** A formula without its signs. */
const BETWEEN_DOLLARS = /[^$].*[^$]/s
const HREF = /(?:\s|(?<![\w-]))href\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+)/gi

/**
 * What has to change in a text for it to say no more than its answer. What the answer draws decides: all else goes, whatever
 * it is.
 */
export function unseenParts(text: string): Change[] {
  const blocks = readBlocks(answerProcessor, text).blocks
  const all = withAllBelow(blocks)
  const { places, whole, words, honestLinks } = drawnPlaces(blocks, text)
  // The heads of tabs are drawn from their words alone.
  const heads = all.filter((part) => part.data?.directiveLabel && words.has(plainTextOf(part).trim()))
  const signed = new Set(all.filter(({ type }) => SIGNED.has(type)).map((part) => placeOf(part).start))
  const drawn = joined([...places.filter(({ start }) => !signed.has(start)), ...heads.map(placeOf)])
  const notes = new Set(all.filter(isReference).map(nameOf))
  const isDrawn = (part: MarkdownNode) =>
    meet(drawn, placeOf(part)) && (part.type !== 'footnoteDefinition' || notes.has(nameOf(part)))

  const unseen: Place[] = []
  const links: Change[] = []
  const references: MarkdownNode[] = []
  const definitions: MarkdownNode[] = []
  const parts = [...blocks]
  for (const part of parts) {
    const place = placeOf(part)
    const isWhole = within(whole, place).some(({ start, end }) => start <= place.start && end >= place.end)
    if (isWhole) continue
    const honestLink = honestLinks.get(place.start)
    const held = /math/i.test(part.type) ? heldFormula(part.value ?? '') : undefined
    if (held !== undefined)
      links.push(...found(BETWEEN_DOLLARS, text, place).map((inner) => ({ ...inner, text: held })))
    else if (part.type === 'definition') definitions.push(part)
    else if (honestLink && part.type.startsWith('link')) links.push({ ...place, text: honestLink })
    else if (isFrame(part) || isDrawn(part)) {
      unseen.push(...unseenSyntax(part, text, words))
      if (honestLink && part.type === 'html') unseen.push(...allFound(HREF, text, place))
      if (isReference(part)) references.push(part)
      for (const child of part.children ?? []) parts.push(child)
    } else unseen.push(place)
  }

  // Of several definitions of a name, the first one counts.
  const unused = new Set(references.map(nameOf))
  const wanted: MarkdownNode[] = []
  for (const definition of definitions.toSorted((one, other) => placeOf(one).start - placeOf(other).start)) {
    if (unused.delete(nameOf(definition))) wanted.push(definition)
    else unseen.push(placeOf(definition))
  }
  const kept = joined(wanted.map(placeOf))
  const removed = [
    ...unseen.flatMap((place) => between(within(kept, place), text, place)),
    ...wanted.flatMap((definition) => unseenSyntax(definition, text, words)),
  ]
  const changes = [...joined(removed), ...links, ...withoutSentences(wanted, references, text)]
  return changes
    .filter((place) => !meet(whole, place) && holdsWords(text, place))
    .toSorted((one, other) => one.start - other.start)
}
