/*
 * Reads the `select` parameter into a list of `Selected` items. An item followed by a bracket is
 * an embed, whose content is read by the same function and becomes a query of its own.
 */
import { noAggregates } from '../errors'
import { Scanner } from './scanner'
import { queryOf, type Selected } from './tree'

/** The hosted service has its aggregates switched off. */
const AGGREGATE = /\.(?:avg|count|max|min|sum)\(\)/y

function item(scanner: Scanner): Selected {
  if (scanner.take('*')) return { kind: 'all' }
  const first = scanner.name()
  // A double colon begins a cast, so `id::text` has no alias.
  const alias = scanner.take(/:(?!:)/y) ? first : undefined
  const name = alias === undefined ? first : scanner.name()
  const marks: string[] = []
  while (scanner.take('!')) marks.push(scanner.name())
  if (name === 'count' && scanner.take('()')) throw noAggregates()
  if (scanner.take('(')) {
    const select = scanner.take(/(?=\))/y) === undefined ? scanner.list(() => item(scanner)) : []
    scanner.need(')')
    // `things!shelf!inner` gives the hint `shelf`.
    const hint = marks.find((mark) => mark !== 'inner' && mark !== 'left')
    return {
      kind: 'embed',
      key: alias ?? name,
      relation: name,
      hint,
      inner: marks.includes('inner'),
      query: queryOf(select),
    }
  }
  // Marks belong to an embed, and no bracket came.
  if (marks.length > 0) scanner.fail()
  const field = scanner.field(name)
  if (scanner.take(AGGREGATE)) throw noAggregates()
  // A cast stands in the statement as it is, so it may be nothing but one word.
  const cast = scanner.take('::') && scanner.need(/[a-z][a-z0-9]*/iy)
  // Indexes into a list are passed over: `facts->list->0` gets the key `list`, and `tags->0` falls
  // back to `tags`.
  const lastKey = field.path.findLast(({ key }) => !/^-?\d+$/.test(key))?.key
  return { kind: 'field', key: alias ?? lastKey ?? name, field, cast }
}

export const parseSelect = (text: string) =>
  new Scanner('select parameter', text).whole((scanner) => scanner.list(() => item(scanner)))
