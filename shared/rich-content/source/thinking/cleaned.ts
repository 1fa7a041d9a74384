import { indexFrom } from '../code-ranges/positions'
import { codeAt, type Stretch, type ThinkingTag, thinkingTags } from './tags'

/** A stretch of the text, and what stands there instead. */
interface Edit {
  readonly start: number
  readonly end: number
  readonly put: string
}

/** A text without its closed thinking blocks, and without closing tags that close nothing. */
export interface Cleaned {
  readonly text: string
  /** Where a block begins that has no end; null when there is none. */
  readonly unclosedAt: number | null
  readonly strayClosers: readonly string[]
  /** Whether the text ends right behind a block, whose line breaks may still be coming. */
  readonly endsInBlock: boolean
}

export type FindCode = (text: string) => readonly Stretch[]

function applied(text: string, edits: readonly Edit[]): string {
  const parts: string[] = []
  let copied = 0
  for (const { start, end, put } of edits) {
    parts.push(text.slice(copied, start), put)
    copied = end
  }
  return parts.join('') + text.slice(copied)
}

function lineFeedsBefore(text: string, offset: number, from: number): number {
  let count = 0
  while (offset - count > from && text[offset - count - 1] === '\n') count++
  return count
}

function lineFeedsAfter(text: string, offset: number): number {
  let count = 0
  while (text[offset + count] === '\n') count++
  return count
}

/** Takes out a block with the line feeds around it; at most one blank line stays. `last` is the edit before it. */
function editOfBlock(text: string, open: ThinkingTag, close: ThinkingTag, last: Edit | undefined): Edit {
  const touches = last?.end === open.start
  const before = touches ? last.put.length : lineFeedsBefore(text, open.start, last?.end ?? 0)
  const after = lineFeedsAfter(text, close.end)
  return {
    start: touches ? last.start : open.start - before,
    end: close.end + after,
    put: '\n'.repeat(Math.min(2, Math.max(before, after))),
  }
}

const CODE_MARKS = /[`~]+/g
const BLANK_LINES = /\n\n/g
const BEGUN_TAG = /<\/?[a-z]*\s*$/i

/** Tells whether all other code of a text stays code, and nothing else becomes it, when a block is taken out. */
class CodeKeeper {
  readonly #marks: readonly number[]
  readonly #blanks: readonly number[]

  constructor(private readonly text: string) {
    this.#marks = Array.from(text.matchAll(CODE_MARKS), ({ index }) => index)
    this.#blanks = this.#marks.length > 0 ? Array.from(text.matchAll(BLANK_LINES), ({ index }) => index) : []
  }

  staysTheSame(open: ThinkingTag, close: ThinkingTag, { start, end }: Edit): boolean {
    if (this.#marks.length === 0) return true
    const firstInside = indexFrom(this.#marks, open.start)
    const firstAfter = indexFrom(this.#marks, close.end)
    const standsAlone = (start === 0 || open.start - start > 1) && (end === this.text.length || end - close.end > 1)
    if (standsAlone) return true
    if (firstInside !== firstAfter) return false
    const lastBlank = this.#blanks[indexFrom(this.#blanks, open.start) - 1] ?? -1
    const nextBlank = this.#blanks[indexFrom(this.#blanks, close.end)] ?? this.text.length
    const lastMark = this.#marks[firstInside - 1] ?? -1
    const nextMark = this.#marks[firstAfter] ?? this.text.length
    return lastMark <= lastBlank && nextMark >= nextBlank
  }
}

interface CleanedSection extends Cleaned {
  /** Whether what follows the section may belong to its last code. */
  readonly endsInCode: boolean
}

/**
 * Blocks are taken out one by one, and each time what is code is looked for again, since a block may have held half of
 * it. As this reads the whole section, it is only done where a block can have changed anything.
 */
function cleanSection(given: string, findCode: FindCode, followsBlankLine: boolean): CleanedSection {
  let text = given
  let endsInBlock = false
  for (;;) {
    const code = findCode(text)
    const keeper = new CodeKeeper(text)
    const edits: Edit[] = []
    const { strays, blocks, open } = pairedTags(thinkingTags(text, code))
    let isWhole = true
    for (const [opening, closing] of blocks) {
      const last = edits.at(-1)
      const edit = editOfBlock(text, opening, closing, last)
      const between = text.slice(last?.end ?? 0, opening.start)
      isWhole = keeper.staysTheSame(opening, closing, edit) && !BEGUN_TAG.test(between.slice(between.lastIndexOf('<')))
      if (last && edit.start === last.start) edits.pop()
      edits.push(edit.start === 0 && followsBlankLine ? { ...edit, put: '' } : edit)
      if (!isWhole) break
    }
    endsInBlock ||= edits.at(-1)?.end === text.length
    if (!isWhole) {
      text = applied(text, edits)
      continue
    }

    const strayEdits = strays.map(({ start, end }) => ({ start, end, put: '' }))
    const all = [...edits, ...strayEdits].sort((one, other) => one.start - other.start)
    return {
      text: applied(text, all),
      unclosedAt: open ? applied(text.slice(0, open.start), all).length : null,
      strayClosers: strays.map(({ start, end }) => text.slice(start, end)),
      endsInBlock,
      endsInCode: text !== '' && code.at(-1)?.end === text.length,
    }
  }
}

/** The tags as blocks, with those that close nothing and the one that is never closed. */
function pairedTags(tags: readonly ThinkingTag[]) {
  const strays: ThinkingTag[] = []
  const blocks: [opening: ThinkingTag, closing: ThinkingTag][] = []
  let open: ThinkingTag | undefined
  let readTo = 0
  for (const tag of tags) {
    // A tag inside the attributes of another one.
    if (tag.start < readTo) continue
    if (open) {
      if (!tag.isClosing || tag.name !== open.name) continue
      blocks.push([open, tag])
      open = undefined
    } else if (tag.isClosing) strays.push(tag)
    else open = tag
    readTo = tag.end
  }
  return { strays, blocks, open }
}

const PARAGRAPH_STARTS = /\n\n(?!\n)/g

/** Cuts the text between paragraphs that no code and no block holds together. */
function sectionsOf(text: string, findCode: FindCode): string[] {
  const code = findCode(text)
  const { blocks, open } = pairedTags(thinkingTags(text, code))
  const joined = blocks.map(([{ start }, { end }]) => ({ start, end }))
  if (open) joined.push({ start: open.start, end: text.length })
  const sections: string[] = []
  let from = 0
  for (const { index } of text.matchAll(PARAGRAPH_STARTS)) {
    if (codeAt(code, index) || codeAt(code, index + 1) || codeAt(joined, index)) continue
    sections.push(text.slice(from, index + 2))
    from = index + 2
  }
  return [...sections, text.slice(from)]
}

/** Reads the text section by section, so that many blocks do not each have all of it read again. */
export function withoutThinking(text: string, findCode: FindCode): Cleaned {
  const strayClosers: string[] = []
  let done = ''
  let section = ''
  const sections = sectionsOf(text, findCode)
  for (const [at, next] of sections.entries()) {
    section += next
    const isLast = at === sections.length - 1
    if (!isLast && !section.includes('<')) {
      done += section
      section = ''
      continue
    }
    const cleaned = cleanSection(section, findCode, done !== '')
    if (!isLast && (cleaned.unclosedAt !== null || cleaned.endsInCode)) continue
    strayClosers.push(...cleaned.strayClosers)
    if (isLast) {
      const unclosedAt = cleaned.unclosedAt === null ? null : done.length + cleaned.unclosedAt
      return { text: done + cleaned.text, unclosedAt, strayClosers, endsInBlock: cleaned.endsInBlock }
    }
    done += cleaned.text
    section = ''
  }
  return { text: done, unclosedAt: null, strayClosers, endsInBlock: false }
}
