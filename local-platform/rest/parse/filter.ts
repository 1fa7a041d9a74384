/*
 * Reads the text of a filter into a tree of `Filter` nodes. One entry takes a single condition
 * whose field is already known, the other a bracketed list, where `group` and `member` call each
 * other once for each level of nesting. Both end in `test`, which is handed its way of reading a
 * value, because a value runs to the end of the text in the first case and stops at a comma or
 * bracket in the second.
 */
import { Scanner } from './scanner'
import { COMPARISONS, type Field, type Filter, PATTERNS, TEXT_SEARCHES, type Test, TRUTHS } from './tree'

/**
 * Own keys alone count, so the operator `constructor`, which an object inherits, is not found.
 */
const isKeyOf = <Table extends object>(table: Table, word: string): word is keyof Table & string =>
  Object.hasOwn(table, word)

const listed = (scanner: Scanner) => scanner.quoted() ?? scanner.need(/[^,)]*/y)

/** Inside `or=(…)` a value ends at a comma or a bracket, unless it is quoted or an array. */
const nested = (scanner: Scanner) => scanner.take(/\{[^{}]*\}/y) ?? listed(scanner)

/**
 * The `s` flag lets a value hold line breaks, and an empty value is accepted.
 */
const rest = (scanner: Scanner) => scanner.need(/.*/sy)

function test(scanner: Scanner, readValue: (scanner: Scanner) => string): Test {
  const operator = scanner.need(/[a-z]+/y)
  const modifier = scanner.take(/\(\w+\)/y)?.slice(1, -1)
  scanner.need('.')
  if (isKeyOf(TEXT_SEARCHES, operator))
    return { kind: 'search', operator, language: modifier, value: readValue(scanner) }
  // `eq(any)` passes, `eq(english)` is refused. A text search has returned by now, as its bracket
  // names a language.
  const quantifier = modifier === undefined || modifier === 'any' || modifier === 'all' ? modifier : scanner.fail()
  if (isKeyOf(COMPARISONS, operator)) return { kind: 'compare', operator, quantifier, value: readValue(scanner) }
  if (isKeyOf(PATTERNS, operator)) return { kind: 'pattern', operator, quantifier, value: readValue(scanner) }
  if (operator === 'is') {
    const value = readValue(scanner).toLowerCase()
    return isKeyOf(TRUTHS, value) ? { kind: 'is', value } : scanner.fail()
  }
  if (operator !== 'in') scanner.fail()
  // Without this, `listed` would read an empty text from `()` and give one value instead of none.
  if (scanner.take('()')) return { kind: 'in', values: [] }
  scanner.need('(')
  const values = scanner.list(() => listed(scanner))
  scanner.need(')')
  return { kind: 'in', values }
}

function group(scanner: Scanner, opening: string): Filter {
  scanner.need('(')
  const filters = scanner.list(() => member(scanner))
  scanner.need(')')
  return { kind: opening.endsWith('and') ? 'and' : 'or', negated: opening.startsWith('not.'), filters }
}

function member(scanner: Scanner): Filter {
  scanner.take(/ */y)
  // The bracket must follow, so a column such as `order_id` is not taken for a group.
  const opening = scanner.take(/(?:not\.)?(?:and|or)(?=\()/y)
  if (opening) return group(scanner, opening)
  const field = scanner.field()
  scanner.need('.')
  return { kind: 'test', field, negated: Boolean(scanner.take('not.')), test: test(scanner, nested) }
}

/** `not.in.(1,2)` */
export const parseFilter = (field: Field, text: string) =>
  new Scanner('filter', text).whole(
    (scanner): Filter => ({ kind: 'test', field, negated: Boolean(scanner.take('not.')), test: test(scanner, rest) }),
  )

/** `(a.eq.1,and(b.gt.2,c.is.null))`, whose `opening` is `or`, `and`, `not.or` or `not.and`. */
export const parseGroup = (opening: string, text: string) =>
  new Scanner('logic tree', text).whole((scanner) => group(scanner, opening))

/** Tells a function's argument from a filter on its rows, as both stand in the address of a GET. */
export function looksLikeFilter(text: string): boolean {
  const operator = /^(?:not\.)?([a-z]+)(?:\(\w+\))?\./.exec(text)?.[1] ?? ''
  return Object.hasOwn({ ...COMPARISONS, ...PATTERNS, ...TEXT_SEARCHES, is: true, in: true }, operator)
}
