import { type IslandType, scanContentSource } from '@quendal/rich-content/scanner'
import { UNSEEN_HTML_TAGS } from '@quendal/rich-content/tag-names'
import { fromMarkdown } from 'mdast-util-from-markdown'
import { gfmFromMarkdown } from 'mdast-util-gfm'
import { gfm } from 'micromark-extension-gfm'
import type { Position } from 'unist'
import { withoutComments } from './without-comments'

const UNSEEN = UNSEEN_HTML_TAGS.join('|')
/** A quick test: a text without these has nothing of the kind. */
const MAY_HOLD_SOME = new RegExp(String.raw`<[!?]|<(?:${UNSEEN})\b|\]:`, 'i')
/** What doesn't end hides all that follows. */
const MARKUP = new RegExp(
  String.raw`<(\/?)(${UNSEEN}|svg|html)\b[^<>]*>|<!--[\s\S]*?(?:-->|$)|<(?:!(?!--)|\?)[^>]*>?`,
  'gi',
)
/** Their styles belong to what is drawn. */
const DRAWN_WHOLE = ['svg', 'html']
/** What isn't drawn by other means than the text around it. */
const TEXTS: readonly (IslandType | null)[] = [
  null,
  'footnote_def',
  'html_block',
  'xml_container',
  'directive',
  'callout',
]

const SYNTAX = { extensions: [gfm()], mdastExtensions: [gfmFromMarkdown()] }

interface Part {
  readonly type: string
  readonly identifier?: string
  readonly position?: Position
  readonly children?: readonly Part[]
}

/** It calls itself for no level, as a text can nest deeper than calls can. */
function withAllBelow(root: Part): Part[] {
  const parts = [root]
  for (const { children = [] } of parts) for (const child of children) parts.push(child)
  return parts
}

const isDefinition = ({ type }: Part) => type === 'definition' || type === 'footnoteDefinition'

/** By which a text refers to an address or a note. */
const nameOf = ({ type, identifier }: Part) => identifier && `${type.startsWith('footnote') ? '^' : ''}${identifier}`

interface Range {
  readonly start: number
  readonly end: number
}

function placeOf({ position }: Part): Range {
  return { start: position?.start.offset ?? 0, end: position?.end.offset ?? 0 }
}

/** Of these, one can stand in another. */
const NESTING = ['form', 'object', ...DRAWN_WHOLE]

interface OpenElement extends Range {
  readonly name: string
  readonly tagEnd: number
  /** How many of its name are open. */
  depth: number
}

/** The elements among these parts that answers leave out, with all that stands between their tags. */
function unseenElements(text: string, parts: readonly Part[]): Range[] {
  const found: Range[] = []
  let open: OpenElement | undefined
  for (const part of parts) {
    if (part.type !== 'html') continue
    const place = placeOf(part)
    let drawnTo = place.start
    for (const { 0: tag, 1: slash, 2: written, index } of text.slice(place.start, place.end).matchAll(MARKUP)) {
      const start = place.start + index
      const tagEnd = start + tag.length
      const name = written?.toLowerCase()
      const isDrawn = name !== undefined && DRAWN_WHOLE.includes(name)
      if (open) {
        if (open.name !== name || (!slash && !NESTING.includes(name))) continue
        open.depth += slash ? -1 : 1
        if (open.depth > 0) continue
        if (isDrawn) drawnTo = tagEnd
        else found.push({ start: open.start, end: tagEnd })
        open = undefined
      } else if (name === undefined) found.push({ start, end: tagEnd })
      // A drawing within other markup isn't drawn.
      else if (!slash && !(isDrawn && text.slice(drawnTo, start).trim()))
        open = { name, start, tagEnd, end: place.end, depth: 1 }
    }
  }
  // One that doesn't end hides what its tag shares a block with.
  if (open && open.tagEnd < open.end && !DRAWN_WHOLE.includes(open.name)) found.push(open)
  return found
}

function without(text: string, ranges: readonly Range[]): string {
  let written = ''
  let done = 0
  for (const { start, end } of ranges.toSorted((one, other) => one.start - other.start)) {
    if (start >= done) written += text.slice(done, start)
    done = Math.max(done, end)
  }
  return written + text.slice(done)
}

const INDENT = /^(?: {4}|\t)/gm

/** The lines of a "!!! note" would be read as code, as far as they are indented. */
function noteWithoutUnseen(note: string): string {
  const start = note.indexOf('\n') + 1
  const lines = note.slice(start)
  if (start === 0 || lines.search(INDENT) === -1 || !MAY_HOLD_SOME.test(lines)) return note
  return (
    note.slice(0, start) + withoutUnseenMarkup(withoutComments(lines.replace(INDENT, ''))).replace(/^(?=.)/gm, '    ')
  )
}

const withoutUnseenInNotes = (markdown: string): string =>
  /^(?:!!!|\?{3})/m.test(markdown)
    ? scanContentSource(markdown)
        .map(({ meta, raw }) => (meta.syntax === 'mkdocs' ? noteWithoutUnseen(raw) : raw))
        .join('')
    : markdown

/**
 * The markdown without what no answer shows: addresses and notes that nothing refers to, which serve as comments too, and elements
 * such as scripts. Whoever copies a letter would send along what a model was made to write there.
 */
export function withoutUnseenMarkup(written: string): string {
  if (!MAY_HOLD_SOME.test(written)) return written
  const markdown = withoutUnseenInNotes(written)
  const parts = withAllBelow(fromMarkdown(markdown, SYNTAX))
  const used = new Set(parts.filter((part) => !isDefinition(part)).map(nameOf))
  const unused = parts.filter((part) => isDefinition(part) && !used.has(nameOf(part)))
  const elements = parts.flatMap(({ children = [] }) => unseenElements(markdown, children))
  const unseen = [...unused.map(placeOf), ...elements]
  if (unseen.length === 0) return markdown
  // Blocks of their own, such as pages, show what stands in them.
  let end = 0
  const prose = scanContentSource(markdown).flatMap(({ islandType, meta, raw }) => {
    const start = end
    end += raw.length
    return TEXTS.includes(islandType) && !DRAWN_WHOLE.includes(meta.tag ?? '') ? { start, end } : []
  })
  return without(
    markdown,
    unseen.filter(({ start }) => prose.some((piece) => start >= piece.start && start < piece.end)),
  )
}
