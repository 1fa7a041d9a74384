import { backtickRunLength } from './backtick-runs'

/** What the first line of a fence says. */
export interface FenceOpener {
  readonly char: '`' | '~'
  /** How long the run is that opens it: at least 3. */
  readonly ticks: number
  /** The first word behind the run; empty when there is none. */
  readonly lang: string
}

/** The run that opens it, as it is written. */
export const fenceSigns = ({ char, ticks }: FenceOpener): string => char.repeat(ticks)

const MOST_INDENT_OF_TILDES = 3

export function parseFenceOpener(line: string): FenceOpener | null {
  const text = line.trimStart()
  if (text.startsWith('```')) {
    const ticks = backtickRunLength(text, 0)
    return text.includes('`', ticks) ? null : { char: '`', ticks, lang: firstWord(text.slice(ticks)) }
  }
  if (!text.startsWith('~~~') || line.length - text.length > MOST_INDENT_OF_TILDES) return null
  const ticks = text.length - text.replace(/^~+/, '').length
  return { char: '~', ticks, lang: firstWord(text.slice(ticks)) }
}

export const isFenceOpenerLine = (line: string): boolean => parseFenceOpener(line) !== null

const firstWord = (text: string) => /\S+/.exec(text)?.[0] ?? ''

/** Fences in these languages hold fences of their own. */
const isNestingLanguage = (language: string) => /^(?:markdown|mdx?)$/i.test(language)

export const holdsFences = ({ char, lang }: FenceOpener): boolean => char === '`' && isNestingLanguage(lang)

/** A run that a line inside a fence shows: it may close the fence, or open and close one that the fence holds. */
export interface FenceMark {
  readonly char: '`' | '~'
  readonly ticks: number
  /** `glued` closes a fence behind other text, as in `}` and three backticks, but none that a fence holds. */
  readonly role: 'opens' | 'closes' | 'glued'
  /** By the quotes before it on its line it stands inside a text of JSON. */
  readonly isInString: boolean
}

const isBlank = (text: string) => !/[^ \t\n\r\f\v]/.test(text)

export function fenceMarkOf(line: string): FenceMark | undefined {
  const at = line.indexOf('```')
  if (at === -1) {
    const tildes = /^ {0,3}(~~~+)[ \t]*$/.exec(line)?.[1]
    return tildes === undefined ? undefined : { char: '~', ticks: tildes.length, role: 'closes', isInString: false }
  }
  const ticks = backtickRunLength(line, at)
  const isFirst = isBlank(line.slice(0, at))
  const isLast = isBlank(line.slice(at + ticks))
  if (!isLast && (!isFirst || line.includes('`', at + ticks))) return undefined
  const role = !isLast ? 'opens' : isFirst ? 'closes' : 'glued'
  return { char: '`', ticks, role, isInString: endsInString(line.slice(0, at)) }
}

function endsInString(text: string): boolean {
  let isInString = false
  for (let at = 0; at < text.length; at++) {
    if (text[at] === '"') isInString = !isInString
    else if (isInString && text[at] === '\\') at++
  }
  return isInString
}

export function concerns(mark: FenceMark, { char, ticks, lang }: FenceOpener): boolean {
  return mark.char === char && mark.ticks >= ticks && !(mark.isInString && char === '`' && lang === 'json')
}

/** Reads the lines of one fence, from the one after its opener. */
export class FenceReader {
  /** Whether the fence held another one at some point. */
  sawNested = false
  /** How many fences are open inside this one. */
  nestedDepth = 0
  readonly opener: FenceOpener
  readonly #isNesting: boolean

  constructor(opener: FenceOpener, { nesting = holdsFences(opener) }: { nesting?: boolean } = {}) {
    this.opener = opener
    this.#isNesting = opener.char === '`' && nesting
  }

  /** Whether this line closes the fence. */
  feed(line: string): boolean {
    const mark = fenceMarkOf(line)
    if (!mark || !concerns(mark, this.opener)) return false
    if (mark.role === 'opens') {
      if (this.#isNesting) {
        this.nestedDepth++
        this.sawNested = true
      }
      return false
    }
    if (this.nestedDepth === 0) return true
    if (mark.role === 'closes') this.nestedDepth--
    return false
  }
}

export interface FenceLineSource {
  readonly count: number
  /** Nothing for a line outside of what holds the fence (a quote, a list item); the fence then ends before it. */
  line(index: number): string | null
  /** Whether the line is still being written. It can't close a fence yet. */
  openTail?(index: number): boolean
  /** The text is still arriving, so a fence that others inside it keep open may yet be closed. */
  readonly streaming?: boolean
}

export interface FenceClose {
  /** The line that closes the fence, or the last one that the fence reaches. */
  readonly line: number
  readonly closed: boolean
}

/** For many fences of one text, `FenceCloses` reads the lines only once. */
export function findFenceClose(source: FenceLineSource, openerLine: number, opener: FenceOpener): FenceClose {
  const read = (reader: FenceReader): FenceClose => {
    for (let index = openerLine + 1; index < source.count; index++) {
      const line = source.line(index)
      if (line === null) return { line: index - 1, closed: false }
      if (!source.openTail?.(index) && reader.feed(line)) return { line: index, closed: true }
    }
    return { line: source.count - 1, closed: false }
  }
  const reader = new FenceReader(opener)
  const close = read(reader)
  const isUnbalanced = !close.closed && reader.nestedDepth > 0
  return isUnbalanced && !source.streaming ? read(new FenceReader(opener, { nesting: false })) : close
}
