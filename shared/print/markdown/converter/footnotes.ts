import { escapeHtml } from '@quendal/kit/escape-html'
import { type FenceLineRole, mapInlineCodeSpans } from '@quendal/rich-content/code-ranges'
import { isEscaped } from '@quendal/rich-content/code-ranges/escapes'
import { SetAside } from '@quendal/rich-content/set-aside'
import { element } from './elements'
import { type NoteParagraphs, takeFootnoteDefinitions } from './footnote-definitions'
import { renderCellInline } from './inline-text'
import { linkPiece } from './links'
import { bracketedLinks } from './matching-brackets'
import { holdsInlinePiece, type PlaceholderStore, splitAtInlinePieces } from './placeholders'
import type { SkinClasses } from './skins'
import { TAG } from './tags'

const REFERENCE = /\[\^([^\s[\]]+)\](?!:)/g

/** Gives notes their numbers, in the order in which the text refers to them. */
class NoteNumbers {
  readonly definitions: ReadonlyMap<string, NoteParagraphs>
  /** The labels of the notes, in the order of their numbers. */
  readonly order: string[] = []
  readonly #references = new Map<string, { readonly number: number; count: number }>()

  constructor(definitions: ReadonlyMap<string, NoteParagraphs>) {
    this.definitions = definitions
  }

  /** The note's number, and which reference to it this is; nothing for a note that doesn't exist. */
  refer(label: string): { readonly number: number; readonly count: number } | undefined {
    if (!this.definitions.has(label)) return undefined
    const references = this.#references.get(label) ?? { number: this.order.push(label), count: 0 }
    this.#references.set(label, references)
    references.count++
    return { ...references }
  }
}

/** What of the line holds no references: code, tags, pictures, and where links lead. */
function setLiteralPartsAside(line: string, aside: SetAside): string {
  const prose = mapInlineCodeSpans(line, (_, raw) => aside.take(raw)).replaceAll(TAG, (tag) => aside.take(tag))
  const parts: string[] = []
  let copied = 0
  for (const { isPicture, start, targetStart, end } of bracketedLinks(prose)) {
    const from = isPicture ? start : targetStart
    const to = isPicture ? end : end - 1
    parts.push(prose.slice(copied, from), aside.take(prose.slice(from, to)))
    copied = to
  }
  return parts.join('') + prose.slice(copied)
}

/** A link can't hold another one, so it is parted where a note is referred to. */
function splitFootnoteLinks(line: string, skin: SkinClasses, store: PlaceholderStore): string {
  const parts: string[] = []
  let copied = 0
  for (const { isPicture, start, words, target, end } of bracketedLinks(line)) {
    if (isPicture || !holdsInlinePiece(words)) continue
    const address = target.trim().replace(/\s+"[^"]*"$/, '')
    const pieces = splitAtInlinePieces(words).map((piece, index) =>
      index % 2 === 1 || piece === '' ? piece : linkPiece(escapeHtml(piece), address, skin, store),
    )
    parts.push(line.slice(copied, start), ...pieces)
    copied = end
  }
  return parts.join('') + line.slice(copied)
}

function writeReferences(line: string, numbers: NoteNumbers, skin: SkinClasses, store: PlaceholderStore): string {
  if (!line.includes('[^')) return line
  const aside = new SetAside('\uE012')
  const prose = setLiteralPartsAside(line, aside)
  const referred = prose.replaceAll(REFERENCE, (reference, label: string, at: number) => {
    const note = isEscaped(prose, at) ? undefined : numbers.refer(label.toLowerCase())
    if (!note) return reference
    const id = `fnref-${note.number}${note.count > 1 ? `-${note.count}` : ''}`
    const link = element('a', '', String(note.number), { href: `#fn-${note.number}`, id })
    return store.inline(element('sup', 'print-footnote-ref', link))
  })
  return splitFootnoteLinks(aside.putBack(referred), skin, store)
}

/** Writes the references of the lines as numbers, takes the notes out of them, and answers these as HTML. */
export function renderFootnotes(
  lines: string[],
  roles: readonly FenceLineRole[],
  skin: SkinClasses,
  store: PlaceholderStore,
): string {
  if (!lines.some((line) => line.includes('[^'))) return ''
  const numbers = new NoteNumbers(takeFootnoteDefinitions(lines, roles))
  if (numbers.definitions.size === 0) return ''
  for (const [index, line] of lines.entries())
    if (roles[index] === 'prose') lines[index] = writeReferences(line, numbers, skin, store)

  const notes: string[] = []
  // A note may refer to others, which then join the order.
  for (const label of numbers.order) {
    const number = notes.length + 1
    const paragraphs = (numbers.definitions.get(label) ?? []).map((paragraph) => {
      const text = writeReferences(paragraph.join(' '), numbers, skin, store)
      return element('p', '', renderCellInline(text, skin, store))
    })
    notes.push(element('li', '', paragraphs.join(''), { id: `fn-${number}`, value: number }))
  }
  return notes.length === 0 ? '' : element('section', 'print-footnotes', `<hr>${element('ol', '', notes.join(''))}`)
}
