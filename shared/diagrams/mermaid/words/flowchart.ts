import type { WordedBox, WordedFigure, WordedLink } from '../../boxes-in-words'
import { closingIndex } from '../repair/labels'
import { labelWords } from './label-words'

const SETTING = /^\s*(?:style|classDef|class|linkStyle|click|direction)\s/
const GROUP = /^\s*subgraph\s+(.*?)\s*;?\s*$/
const GROUP_NAME = /^([^\s[\]"]+)\s*\[(.*)\]$/

const NAME = /\s*((?:[\p{L}\p{N}_./*+$!?'%]|-(?=[\p{L}\p{N}_]))+)/uy
const LOOK = /:::[\w-]+|@(?=\{)/y
const AND = /\s*&/y
const END = /\s*;/y

/** `-->`, `==>`, `-.->`, or the invisible `~~~`. */
const LINK = /\s*(?:([<xo]?)(?:--+([-xo>])|==+([=xo>])|-?\.+-([xo>]?))|~~~+)/y
/** The same with words in it, as in `-- by noon -->`. */
const WORDED_LINK = /\s*([<xo]?)(?:--|==|-\.)((?:(?!--|==|\.-).)*)(?:--+([-xo>])|==+([=xo>])|\.+-([xo>]?))/y
const WORDS_BEHIND = /\s*\|([^|]*)\|/y

const markerOf = (start = '', end = ''): WordedLink['marker'] => {
  const [isStart, isEnd] = [start !== '', end !== '' && !'-='.includes(end)]
  return isStart && isEnd ? 'both' : isStart ? 'start' : isEnd ? 'end' : 'none'
}

/** The words in a shape's brackets, which may be doubled, slanted or around quotes. */
const shapeWords = (shape: string): string =>
  labelWords(/"([^"]*)"/.exec(shape)?.[1] ?? shape.replace(/^[[({>/\\|]+/, '').replace(/[\])}/\\|]+$/, ''))

/** Reads the statements of one line after another. */
class FlowchartReader {
  readonly boxes = new Map<string, WordedBox>()
  readonly links: WordedLink[] = []
  readonly #groups: string[] = []
  #line = ''
  #at = 0

  read(line: string): void {
    const group = GROUP.exec(line)?.[1]
    if (group !== undefined) this.#beginGroup(group)
    else if (/^\s*end\s*;?\s*$/.test(line)) this.#groups.pop()
    else if (!SETTING.test(line)) this.#readStatements(line)
  }

  #beginGroup(written: string): void {
    const [, id = labelWords(written), words = written] = GROUP_NAME.exec(written) ?? []
    this.#meet(id, labelWords(words))
    this.#groups.push(id)
  }

  #readStatements(line: string): void {
    this.#line = line
    this.#at = 0
    do {
      let from = this.#readBoxes()
      for (let link = this.#readLink(); link && from.length > 0; link = this.#readLink()) {
        const to = this.#readBoxes()
        const { marker, label } = link
        if (marker)
          this.links.push(...from.flatMap((one) => to.map((other) => ({ from: one, to: other, label, marker }))))
        from = to
      }
    } while (this.#take(END))
  }

  #take(pattern: RegExp): RegExpExecArray | undefined {
    pattern.lastIndex = this.#at
    const found = pattern.exec(this.#line) ?? undefined
    if (found) this.#at = pattern.lastIndex
    return found
  }

  #readLink(): { readonly marker?: WordedLink['marker']; readonly label: string } | undefined {
    const plain = this.#take(LINK)
    const worded = plain ? undefined : this.#take(WORDED_LINK)
    if (!plain && !worded) return undefined
    const behind = this.#take(WORDS_BEHIND)?.[1]
    if (plain?.[0].includes('~')) return { label: '' }
    const [start, ...ends] = plain ? plain.slice(1) : [worded?.[1], ...(worded?.slice(3) ?? [])]
    return { marker: markerOf(start, ends.find(Boolean)), label: labelWords(behind ?? worded?.[2] ?? '') }
  }

  #readBoxes(): string[] {
    const ids: string[] = []
    do {
      const id = this.#take(NAME)?.[1]
      if (id === undefined) break
      ids.push(id)
      this.#take(LOOK)
      const opener = this.#line[this.#at] ?? ''
      let words: string | undefined
      if ('[({>'.includes(opener) && opener !== '') {
        const end = opener === '>' ? this.#line.indexOf(']', this.#at) : closingIndex(this.#line, this.#at)
        const shape = this.#line.slice(this.#at, end === -1 ? undefined : end + 1)
        const isSettings = this.#line[this.#at - 1] === '@'
        words = isSettings ? /\blabel:\s*("[^"]*"|[^,}]*)/.exec(shape)?.[1] : shapeWords(shape)
        this.#at += shape.length
        this.#take(LOOK)
      }
      this.#meet(id, words && labelWords(words))
    } while (this.#take(AND))
    return ids
  }

  #meet(id: string, words: string | undefined): void {
    const known = this.boxes.get(id)
    // A box belongs to the first group that names it.
    const parentId = known?.parentId ?? this.#groups.findLast((group) => group !== id)
    this.boxes.set(id, { id, label: words || known?.label || id, parentId })
  }
}

export function flowchartBoxes(lines: readonly string[]): WordedFigure {
  const reader = new FlowchartReader()
  for (const line of lines) reader.read(line)
  return { boxes: [...reader.boxes.values()], links: reader.links }
}
