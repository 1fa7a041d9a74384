import { bisect, indexFrom } from './positions'

export function backtickRunLength(text: string, at: number): number {
  let end = at
  while (text[end] === '`') end++
  return end - at
}

interface BacktickRun {
  readonly start: number
  readonly length: number
}

/** All runs of backticks in a stretch of text. A span that one of them opens ends at the next of the same length. */
export class BacktickRunIndex {
  readonly all: readonly BacktickRun[]
  readonly #startsByLength = new Map<number, number[]>()

  constructor(text: string, from = 0, to = text.length) {
    const all: BacktickRun[] = []
    for (let start = text.indexOf('`', from); start !== -1 && start < to; ) {
      const length = Math.min(backtickRunLength(text, start), to - start)
      all.push({ start, length })
      const starts = this.#startsByLength.get(length)
      if (starts) starts.push(start)
      else this.#startsByLength.set(length, [start])
      start = text.indexOf('`', start + length)
    }
    this.all = all
  }

  /** Where the first run of exactly this length starts, at or after the offset; -1 when there is none. */
  next(length: number, from: number): number {
    const starts = this.#startsByLength.get(length) ?? []
    return starts[indexFrom(starts, from)] ?? -1
  }

  /** The run's place in `all`; -1 when none starts at the offset. */
  index(start: number): number {
    const index = bisect(this.all.length, (other) => (this.all[other]?.start ?? start) < start)
    return this.all[index]?.start === start ? index : -1
  }
}

/** The shortest run of backticks that can stand around the text as inline code. */
export function unusedTicks(text: string): string {
  const runs = new BacktickRunIndex(text)
  let length = 1
  while (runs.next(length, 0) !== -1) length++
  return '`'.repeat(length)
}
