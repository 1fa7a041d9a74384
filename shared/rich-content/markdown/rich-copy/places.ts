import { bisect } from '../../source/code-ranges/positions'

/** A stretch of a text. */
export interface Place {
  readonly start: number
  readonly end: number
}

/** What is to stand there instead; nothing when it goes. */
export interface Change extends Place {
  readonly text?: string
}

interface Placed {
  readonly position?: { readonly start: { offset?: number }; readonly end: { offset?: number } }
}

export const placeOf = ({ position }: Placed): Place => ({
  start: position?.start.offset ?? 0,
  end: position?.end.offset ?? 0,
})

/** In their order, and as one where they touch. */
export function joined(places: readonly Place[]): Place[] {
  const found: { start: number; end: number }[] = []
  for (const { start, end } of places.toSorted((one, other) => one.start - other.start)) {
    const last = found.at(-1)
    if (last && start <= last.end) last.end = Math.max(last.end, end)
    else found.push({ start, end })
  }
  return found
}

/** Those of the joined places that have something of this one. */
export function within(places: readonly Place[], { start, end }: Place): Place[] {
  const first = bisect(places.length, (index) => (places[index]?.end ?? 0) <= start)
  const behind = bisect(places.length, (index) => (places[index]?.start ?? 0) < end)
  return places.slice(first, behind)
}

export const meet = (places: readonly Place[], place: Place): boolean => within(places, place).length > 0

/** All that matches in this place of the text. */
export const allFound = (
  pattern: RegExp,
  text: string,
  { start, end }: Place = { start: 0, end: text.length },
): Place[] =>
  Array.from(text.slice(start, end).matchAll(pattern), ({ 0: { length }, index }) => ({
    start: start + index,
    end: start + index + length,
  }))

/** All but white space and the signs of markup, which tell nothing by themselves. */
const WORDS = /[^\s!-/:-@[-`{-~]+/g

export function wordsOf(text: string): RegExpExecArray[] {
  WORDS.lastIndex = 0
  return Array.from(text.matchAll(WORDS))
}

export function holdsWords(text: string, { start, end }: Place): boolean {
  WORDS.lastIndex = start
  return (WORDS.exec(text)?.index ?? text.length) < end
}

export function changed(text: string, changes: readonly Change[]): string {
  let done = 0
  const parts = changes.map(({ start, end, text: next = '' }) => {
    const part = text.slice(done, start) + next
    done = end
    return part
  })
  return parts.join('') + text.slice(done)
}

/** What stands between the places and says something. */
export function between(
  places: readonly Place[],
  text: string,
  { start, end }: Place = { start: 0, end: text.length },
) {
  const gaps: Place[] = []
  let from = start
  for (const place of [...joined(places), { start: end, end }]) {
    const gap = { start: from, end: place.start }
    if (place.start > from && holdsWords(text, gap)) gaps.push(gap)
    from = Math.max(from, place.end)
  }
  return gaps
}
