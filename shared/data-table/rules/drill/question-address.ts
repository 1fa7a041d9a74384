// The question as it stands in the page's address, which may come from a stranger.
import type { AddressUpdates } from '@quendal/data-table/rules/address/page-address'
import { applyLevelShow } from './change-question'
import type { DrillComparison, DrillDimension, DrillFilter, DrillQuestion, GroupValue } from './question'

const NAMES = ['by', 'across', 'show', 'path', 'sort', 'share', 'cmp', 'w'] as const
/**
 * Further levels are dropped on reading; writing does not cut them.
 */
const MOST_LEVELS = 3

const WORD_OF_COMPARISON: Readonly<Record<DrillComparison, string>> = {
  previous_period: 'prev',
  same_period_last_year: 'yoy',
}
const COMPARISONS = Object.keys(WORD_OF_COMPARISON) as readonly DrillComparison[]

const keyIn = (prefix: string, name: string) => (prefix ? `${prefix}.${name}` : name)
/**
 * The closing dot belongs to the prefix: with "drill" it is "drill.f.", so "drill.fx" is no
 * filter.
 */
const filterPrefix = (prefix: string) => keyIn(prefix, 'f.')

// Commas part the members of a list, so those within a member are written otherwise.
const memberText = (member: string) => member.replaceAll(/%(?=2C|25)/g, '%25').replaceAll(',', '%2C')
/**
 * Both codes are undone in one pass. "50%2C" is written as "50%252C" and comes back whole; undoing
 * %25 first and %2C after it would turn it into "50,".
 */
const memberOf = (text: string) => text.replaceAll(/%(2C|25)/g, (_, code) => (code === '2C' ? ',' : '%'))

const listText = (members: readonly string[] = []) => members.map(memberText).join(',')
const readList = (text: string | null) =>
  (text ?? '')
    .split(',')
    .map((member) => memberOf(member.trim()))
    .filter(Boolean)

const NO_VALUE = '(none)'
/** A value may read as the word for none. Then it gets a backslash, and one more if it has some. */
const LIKE_NO_VALUE = /^\\*\(none\)$/

/**
 * Null becomes "(none)", the text "(none)" becomes "\(none)", and "\(none)" gets a second
 * backslash, so no two values share a text.
 */
const valueText = (value: GroupValue) => (value === null ? NO_VALUE : LIKE_NO_VALUE.test(value) ? `\\${value}` : value)

function readValue(text: string): GroupValue {
  // This must come before the pattern, which also matches the bare word: slicing that would give
  // "none)".
  if (text === NO_VALUE) return null
  return LIKE_NO_VALUE.test(text) ? text.slice(1) : text
}

function sortOf(text: string | null): DrillQuestion['sort'] {
  if (!text) return null
  return text.startsWith('-') ? { key: text.slice(1), direction: 'desc' } : { key: text, direction: 'asc' }
}

/**
 * Presence is what counts, not content: an empty "by" is enough to keep the fallback away.
 */
export function addressHasQuestion(params: URLSearchParams, prefix = ''): boolean {
  return (
    NAMES.some((name) => params.has(keyIn(prefix, name))) ||
    [...params.keys()].some((key) => key.startsWith(filterPrefix(prefix)))
  )
}

function filtersIn(params: URLSearchParams, prefix: string): readonly DrillFilter[] {
  const start = filterPrefix(prefix)
  // A key that ends right after the prefix names no dimension and is dropped. A dimension that
  // occurs twice gives two filters.
  return [...params]
    .filter(([key]) => key.startsWith(start) && key.length > start.length)
    .map(([key, text]) => ({ dim: key.slice(start.length), value: readValue(text) }))
}

/** The address's question; the fallback where it has none. */
export function readQuestionFromAddress(
  params: URLSearchParams,
  fallback: DrillQuestion,
  prefix = '',
  dimensions?: readonly DrillDimension[],
): DrillQuestion {
  // The fallback comes back as the same object, without the cut to three levels or the measures of
  // its level.
  if (!addressHasQuestion(params, prefix)) return fallback
  const textOf = (name: (typeof NAMES)[number]) => params.get(keyIn(prefix, name))
  const show = readList(textOf('show'))
  const path = readList(textOf('path'))
  const question: DrillQuestion = {
    by: readList(textOf('by')).slice(0, MOST_LEVELS),
    across: textOf('across') || null,
    show: show.length > 0 ? show : fallback.show,
    where: filtersIn(params, prefix),
    window: textOf('w') || null,
    sort: sortOf(textOf('sort')),
    share: textOf('share') === '1',
    compare: COMPARISONS.find((word) => WORD_OF_COMPARISON[word] === textOf('cmp')) ?? null,
    ...(path.length > 0 && { path }),
  }
  // The level chooses the measures just where the address lacks "show" altogether. An empty "show"
  // is not null, so it keeps those of the fallback.
  return dimensions && textOf('show') === null ? applyLevelShow(question, dimensions) : question
}

/** What to write into the address, in the order of the trail. Filters that it holds are replaced. */
export function questionToAddress(question: DrillQuestion, params: URLSearchParams, prefix = ''): AddressUpdates {
  const { by, across, show, path, sort, share, compare, window, where } = question
  // Parts that are not set become empty text instead of being left out, so each name has an entry
  // that can clear what the address held before.
  const texts: Readonly<Record<(typeof NAMES)[number], string>> = {
    by: listText(by),
    across: across ?? '',
    show: listText(show),
    path: listText(path),
    sort: sort ? `${sort.direction === 'desc' ? '-' : ''}${sort.key}` : '',
    share: share ? '1' : '',
    cmp: compare ? WORD_OF_COMPARISON[compare] : '',
    w: window ?? '',
  }
  const start = filterPrefix(prefix)
  const filters = where.map(({ dim, value }) => [start + dim, valueText(value)] as const)
  const isKept = new Set(filters.map(([key]) => key))
  // Keys that are written again are left out here. Their new text would win anyway, but an object
  // keeps a key where it was first put, so they would stand in the old address's order and not in
  // the trail's.
  const former = [...params.keys()].filter((key) => key.startsWith(start) && !isKept.has(key))
  return Object.fromEntries([
    ...NAMES.map((name) => [keyIn(prefix, name), texts[name]] as const),
    ...former.map((key) => [key, null] as const),
    ...filters,
  ])
}
