import { countedNoun, pluralNoun } from '@quendal/kit/format'
import { isRecord } from '@quendal/kit/unknown-value'

/** What is known of the rows that a search or a filter has seen. */
export interface CoverageInput {
  readonly loaded?: number | null
  /** How many the source says match. */
  readonly matched?: number | null
  /** How many there are at all. */
  readonly total?: number | null
  /** The most rows that a filter looks at. */
  readonly cap?: number | null
  /** "client" when absent. */
  readonly answeredBy?: 'client' | 'source'
  /** "row" when absent. */
  readonly noun?: string
  /** What the source left out, as a sentence. */
  readonly omission?: string
}

export interface CoverageNote {
  readonly scope: 'all' | 'capped' | 'loaded'
  readonly complete: boolean
  readonly count: { readonly value: number; readonly exact: boolean }
  /** A sentence; empty where nothing is left out. */
  readonly notice: string
  /** The same in a word or two. */
  readonly badge: string
}

const countOf = (value: unknown) => (Number.isSafeInteger(value) && Number(value) >= 0 ? Number(value) : undefined)

const PARTIAL = 'Partial'
const TOTAL_UNKNOWN = 'Total unknown'

/** How much of a table its filters and its search have seen. */
export function coverageNote(input: CoverageInput): CoverageNote {
  const known: CoverageInput = isRecord(input) ? input : {}
  const { answeredBy = 'client', noun = 'row' } = known
  const loaded = Math.max(0, Math.trunc(Number(known.loaded)) || 0)
  const [matched, total, cap = 0] = [known.matched, known.total, known.cap].map(countOf)
  const size = matched ?? total
  const isCapped = cap > 0 && loaded >= cap
  const counted = (count: number) => countedNoun(count, noun)

  const complete = (value: number): CoverageNote => ({
    scope: 'all',
    complete: true,
    count: { value, exact: true },
    notice: '',
    badge: '',
  })
  const partial = (scope: CoverageNote['scope'], notice: string, badge = PARTIAL): CoverageNote => ({
    scope,
    complete: false,
    count: { value: loaded, exact: false },
    notice,
    badge,
  })

  if (answeredBy === 'source' && known.omission) {
    return { ...partial('all', known.omission), count: { value: size ?? loaded, exact: size !== undefined } }
  }
  if (size !== undefined && loaded >= size) return complete(size)
  if (answeredBy === 'source' && matched !== undefined && !isCapped) return complete(matched)
  if (isCapped) {
    const rest =
      size === undefined
        ? 'Anything past that was not looked at.'
        : `${counted(size)} in this table; the rest were not looked at.`
    return partial('capped', `This filter searched the first ${counted(cap)} only. ${rest}`)
  }
  if (answeredBy === 'client' && size !== undefined) {
    return partial('loaded', `Filtering the ${counted(loaded)} loaded so far, not all ${counted(size)} in this table.`)
  }
  if (answeredBy === 'source' && total !== undefined) {
    return partial('all', `Showing the ${counted(loaded)} loaded so far out of ${counted(total)} in this table.`)
  }
  return partial(
    answeredBy === 'source' ? 'all' : 'loaded',
    `Showing the ${counted(loaded)} loaded so far. The total number of ${pluralNoun(noun)} in this table is not known.`,
    TOTAL_UNKNOWN,
  )
}
