// A text that arrives letter by letter, and what of it changes after it has been drawn.

import type { Element, Nodes, Root } from 'hast'
import { normalizeArrivingProse, normalizeProseMarkdown } from '../markdown/prose-normaliser/normalize-prose-markdown'
import { guardMarkdownDelimiters } from '../source/delimiter-guard'
import { repairStreamingMarkdown } from '../source/streaming-repair/repair-streaming-markdown'
import { type ReadOptions, readMarkdown } from './elements'

/** What stands in a line. Of these only the words count: a word may become a link. */
const IN_A_LINE = new Set(
  'a abbr b br code del em i img input ins kbd mark math s small span strong sub sup u svg'.split(' '),
)

/** Notes get their numbers once they have come, and what we add ourselves is no part of the text. */
const isNoteNumber = ({ tagName, children }: Element) =>
  tagName === 'sup' && children.some((child) => child.type === 'element' && 'dataFootnoteRef' in child.properties)
const isAdded = (element: Element) =>
  'dataContentChrome' in element.properties || 'dataFootnotes' in element.properties || isNoteNumber(element)

/** A block with its words, and the blocks in it. Paragraphs of a list's item are no blocks: a blank line makes them. */
interface Block {
  readonly name: string
  readonly words: string
  readonly blocks: readonly Block[]
}

function blockOf(name: string, node: Nodes): Block {
  let words = ''
  const blocks: Block[] = []
  const read = (child: Nodes) => {
    if (child.type === 'text') words += child.value
    else if (child.type === 'element' && !isAdded(child)) {
      const isOwn = !IN_A_LINE.has(child.tagName) && !child.tagName.startsWith('orvek-')
      if (isOwn && !(name === 'li' && child.tagName === 'p')) {
        const block = blockOf(child.tagName, child)
        // A paragraph without words holds pictures, whose addresses may come last.
        if (child.tagName !== 'p' || block.words !== '') blocks.push(block)
      } else child.children.forEach(read)
    }
  }
  if ('children' in node) node.children.forEach(read)
  return { name, words: words.replace(/[[\]]/g, '').replace(/\s+/g, ' ').trim(), blocks }
}

function differenceOf(before: Block, now: Block | undefined): string | undefined {
  if (!now) return `<${before.name}> goes away: ${before.words.slice(-40)}`
  if (before.name !== now.name) return `<${before.name}> becomes <${now.name}>: ${before.words.slice(-40)}`
  if (!now.words.startsWith(before.words)) {
    let same = 0
    while (before.words[same] === now.words[same]) same++
    const [was, is] = [before, now].map(({ words }) => words.slice(Math.max(0, same - 20), same + 30))
    return `in <${now.name}> "${was}" becomes "${is}"`
  }
  for (const [index, block] of before.blocks.entries()) {
    const difference = differenceOf(block, now.blocks[index])
    if (difference) return difference
  }
  return undefined
}

interface Change {
  /** The end of the text with which it came. */
  readonly behind: string
  readonly what: string
}

interface ArrivingOptions extends ReadOptions {
  /** As in an answer, whose prose is mended first. */
  asProse?: boolean
  /** How many letters come at once; one by one unless it is given. */
  piece?: number
}

/** Only the line below shows that words are a heading. In an answer it never does. */
const isUnderlined = (arrived: string, what: string) =>
  /\S[^\n]*\n {0,3}(?:=+|-+)[ \t]*\n$/.test(arrived) && /becomes <h[12]>/.test(what)

/** Each time that something already drawn changes its kind, loses words or goes away. */
export function changesWhileArriving(
  text: string,
  { asProse = false, piece = 1, ...options }: ArrivingOptions = {},
): Change[] {
  const mended = (arrived: string, mend: (text: string) => string) =>
    asProse ? guardMarkdownDelimiters(mend(arrived)).text : arrived
  const changes: Change[] = []
  let tree: Root | undefined
  let before = blockOf('root', { type: 'root', children: [] })
  let repaired: string | undefined
  for (let end = piece; end <= text.length + piece; end += piece) {
    const arrived = text.slice(0, end)
    const next =
      end > text.length
        ? mended(text, normalizeProseMarkdown)
        : repairStreamingMarkdown(mended(arrived, normalizeArrivingProse))
    if (next === repaired) continue
    repaired = next
    tree = readMarkdown(next, { ...options, earlier: tree })
    const now = blockOf('root', tree)
    const what = differenceOf(before, now)
    if (what && !isUnderlined(arrived, what)) changes.push({ behind: arrived.slice(-40), what })
    before = now
  }
  return changes
}
