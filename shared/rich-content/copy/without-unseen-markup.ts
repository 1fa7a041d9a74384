import { type IslandType, scanContentSource } from '@quendal/rich-content/scanner'
import { fromMarkdown } from 'mdast-util-from-markdown'
import { gfmFromMarkdown } from 'mdast-util-gfm'
import { gfm } from 'micromark-extension-gfm'
import type { Position } from 'unist'
import { withoutComments } from './without-comments'

/** A quick test: a text without these has nothing of the kind. */
const MAY_HOLD_SOME = /<[!?]|<(?:script|style|iframe|object|form)\b|\]:/i
/** Answers show none of these elements, nor what stands in them. A comment without an end hides all that follows. */
const MARKUP = /<(\/?)(script|style|iframe|object|form)\b[^<>]*>|<!--[\s\S]*?(?:-->|$)|<!(?!--)[^>]*>|<\?[^>]*>/gi

const SYNTAX = { extensions: [gfm()], mdastExtensions: [gfmFromMarkdown()] }

interface Part {
  readonly type: string
  readonly identifier?: string
  readonly position?: Position
  readonly children?: readonly Part[]
}

const withAllBelow = (part: Part): Part[] => [part, ...(part.children ?? []).flatMap(withAllBelow)]

const isDefinition = ({ type }: Part) => type === 'definition' || type === 'footnoteDefinition'

/** What holds prose. Other blocks of their own show all that stands in them. */
const PROSE: readonly (IslandType | null)[] = [null, 'callout', 'directive', 'footnote_def']

/** By which a text refers to an address or a note. */
const nameOf = ({ type, identifier }: Part) => identifier && `${type.startsWith('footnote') ? '^' : ''}${identifier}`

interface Range {
  readonly start: number
  readonly end: number
}

function placeOf({ position }: Part): Range {
  return { start: position?.start.offset ?? 0, end: position?.end.offset ?? 0 }
}

/** The elements among these parts that answers leave out, with all that stands between their tags. */
function unseenElements(text: string, parts: readonly Part[]): Range[] {
  const found: Range[] = []
  let open: { readonly name: string; readonly start: number } | undefined
  for (const part of parts) {
    if (part.type !== 'html') continue
    const place = placeOf(part)
    for (const { 0: tag, 1: slash, 2: written, index } of text.slice(place.start, place.end).matchAll(MARKUP)) {
      const start = place.start + index
      const name = written?.toLowerCase()
      if (name === undefined) found.push({ start, end: start + tag.length })
      else if (!slash) open ??= { name, start }
      else if (open?.name === name) {
        found.push({ start: open.start, end: start + tag.length })
        open = undefined
      }
    }
  }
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
  const isAt = (start: number, tag: string) => markdown.slice(start, start + tag.length).toLowerCase() === tag
  // Styles belong to what is drawn.
  const hasDrawing = /<svg\b/i.test(markdown)
  const elements = parts
    .flatMap(({ children = [] }) => unseenElements(markdown, children))
    .filter(({ start }) => !(hasDrawing && isAt(start, '<style')))
  const unseen = [...unused.map(placeOf), ...elements]
  if (unseen.length === 0) return markdown
  const pieces = scanContentSource(markdown)
  return without(
    markdown,
    unseen.filter(({ start }) => {
      const piece = pieces.findLast((one) => one.start <= start)?.islandType ?? null
      // It may be a whole page, which is shown as such.
      return PROSE.includes(piece) || (piece === 'html_block' && isAt(start, '<!--'))
    }),
  )
}
