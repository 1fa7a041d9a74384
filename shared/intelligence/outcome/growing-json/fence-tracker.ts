import { FenceReader, parseFenceOpener } from '@quendal/rich-content/code-ranges'
import { type CodeFence, scanCodeFences } from '@quendal/rich-content/json-text/extract'
import { IncrementalJsonReader } from './json-reader'

/** A fence that is still being written, as far as that is certain. */
export interface OpenFence {
  readonly fenceStart: number
  readonly contentStart: number
  /** Only for a fence that may hold JSON. */
  readonly json?: IncrementalJsonReader
}

interface FenceView {
  /** Nothing changes these any more. The list only grows. */
  readonly settled: readonly CodeFence[]
  /** The fences after them, which may still change when more text comes. */
  readonly suffix: readonly CodeFence[]
  /** The last fence, when it hasn't ended. */
  readonly open?: OpenFence
}

export const mayHoldJson = (language: string): boolean => language === '' || language === 'json'

const TICKS = '```'
const TILDES = '~~~'

/** Whether a line shows, behind the marks of quotes and lists, the beginning of a fence. Undefined until that is clear. */
class OpenerWatch {
  shows: boolean | undefined
  #run = ''

  take(text: string): void {
    if (this.shows !== undefined) return
    const rest = this.#run === '' ? text.replace(/^[\s>*+\-.)\d]+/, '') : text
    if (rest === '') return
    this.#run = (this.#run + rest).slice(0, TICKS.length)
    if (this.#run === TICKS || this.#run === TILDES) this.shows = true
    else if (!TICKS.startsWith(this.#run) && !TILDES.startsWith(this.#run)) this.shows = false
  }
}

const hasMoreBehind = (ticks: string) => /^`+\s*[^\s`]/.test(ticks)

class OpenBlock implements OpenFence {
  readonly json?: IncrementalJsonReader
  readonly reader: FenceReader

  constructor(
    readonly fenceStart: number,
    readonly contentStart: number,
    opener: FenceReader['opener'],
    /** The fences in the prose before it. */
    readonly before: readonly CodeFence[],
  ) {
    this.reader = new FenceReader(opener)
    if (mayHoldJson(opener.lang.toLowerCase())) this.json = new IncrementalJsonReader()
  }
}

/** Knows the code fences of a text that grows, and reads each line once. */
export class StreamFenceTracker {
  readonly #settled: CodeFence[] = []
  /** The text since the last settled fence, and where it begins. */
  #region = ''
  #regionStart = 0
  #open: OpenBlock | undefined
  #proseShowsFence = false

  /** The line that isn't finished. */
  #line = ''
  #opener = new OpenerWatch()
  /** The last characters of the unfinished line. Cutting them out of the whole line each time would copy it. */
  #lineTail = ''
  /**
   * The unfinished line from its first backticks on: only backticks can close a fence. It stops growing once other text
   * has followed them.
   */
  #ticks = ''

  consume(text: string): void {
    for (let from = 0; from < text.length; ) {
      const end = text.indexOf('\n', from)
      const to = end === -1 ? text.length : end + 1
      this.#grow(text.slice(from, to))
      if (end !== -1) this.#endLine()
      from = to
    }
  }

  #grow(text: string) {
    if (this.#ticks === '') {
      // The run may have begun in the piece before.
      const joined = this.#lineTail + text
      this.#lineTail = joined.slice(-(TICKS.length - 1))
      const at = joined.indexOf(TICKS)
      if (at !== -1) this.#ticks = joined.slice(at)
    } else if (!hasMoreBehind(this.#ticks)) this.#ticks += text
    this.#line += text
    this.#region += text
    this.#opener.take(text)
    this.#open?.json?.feed(text)
  }

  #endLine() {
    const line = this.#line.replace(/\r?\n$/, '')
    const lineStart = this.#region.length - this.#line.length
    if (this.#open) {
      if (this.#open.reader.feed(line)) this.#settle()
    } else {
      const opener = parseFenceOpener(line)
      if (opener?.char === '`') this.#begin(lineStart, opener)
      else this.#proseShowsFence ||= this.#opener.shows === true
    }
    this.#line = ''
    this.#opener = new OpenerWatch()
    this.#lineTail = ''
    this.#ticks = ''
  }

  #begin(lineStart: number, opener: FenceReader['opener']) {
    const prose = this.#region.slice(0, lineStart).replace(/\r?\n$/, '')
    const before = this.#proseShowsFence ? this.#scan(prose) : []
    const end = this.#regionStart + this.#region.length
    this.#open = new OpenBlock(this.#regionStart + lineStart, end, opener, before)
  }

  #settle() {
    this.#settled.push(...this.#scan(this.#region))
    this.#regionStart += this.#region.length
    this.#region = ''
    this.#open = undefined
    this.#proseShowsFence = false
  }

  #scan(region: string): CodeFence[] {
    const offset = this.#regionStart
    return scanCodeFences(region).map((fence) => ({
      ...fence,
      fenceStart: fence.fenceStart + offset,
      contentStart: fence.contentStart + offset,
      fenceEnd: fence.fenceEnd + offset,
    }))
  }

  /** Whether the unfinished line may end the open fence, or begin one inside it. */
  #mayChangeFence({ reader }: OpenBlock): boolean {
    if (reader.nestedDepth > 0) return true
    if (this.#ticks === '') return false
    if (hasMoreBehind(this.#ticks)) return /^(?:markdown|mdx?)$/i.test(reader.opener.lang)
    return new FenceReader(reader.opener, { nesting: false }).feed(this.#line)
  }

  view(): FenceView {
    const settled = this.#settled
    const open = this.#open
    const isCertain = open ? !this.#mayChangeFence(open) : !this.#proseShowsFence && !this.#opener.shows
    if (!isCertain) return { settled, suffix: this.#scan(this.#region) }
    return open ? { settled, suffix: open.before, open } : { settled, suffix: [] }
  }
}
