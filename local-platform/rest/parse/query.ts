/*
 * Builds the `Query` tree of a request from its address. The `select` parameter is parsed first,
 * because it creates the embeds to which the other parameters may lead. Each of those then changes
 * the query at the end of its path, so their place in the address does not matter to finding an
 * embed.
 */
import { RestError } from '../errors'
import { parseFilter, parseGroup } from './filter'
import { Scanner } from './scanner'
import { parseSelect } from './select'
import { embedIn, type Ordering, type Query, queryOf } from './tree'

/** The parameters that are no filters. */
export const RESERVED = /^(?:select|columns|on_conflict)$|(?:^|\.)(?:order|limit|offset|or|and)$/

function ordering(scanner: Scanner): Ordering {
  const name = scanner.name()
  const embed = scanner.take('(') && name
  // Without a bracket the name just read is the column itself, and is handed on so that a JSON
  // path may follow it.
  const field = embed ? scanner.field() : scanner.field(name)
  if (embed) scanner.need(')')
  const descending = scanner.take(/\.(?:asc|desc)/y) === '.desc'
  const nulls = scanner.take('.nullsfirst') ? 'first' : scanner.take('.nullslast') ? 'last' : undefined
  return { field, embed, descending, nulls }
}

/** A parameter's name is a path through the embeds, then what it sets: `members.order`, `members.role`. */
function apply(root: Query, name: string, text: string): void {
  // `members.order` gives the path `members` and the word `order`. The word must begin the name or
  // follow a dot, so a column `reorder` gives no word, and the last step of its path is the column
  // to filter.
  const [, path = '', word] = /^(.*?)\.?(?<![^.])(order|limit|offset|(?:not\.)?(?:or|and))$/s.exec(name) ?? []
  const steps =
    word && !path ? [] : new Scanner('tree path', word ? path : name).whole((s) => s.list(() => s.field(), '.'))
  const field = word ? undefined : steps.pop()
  const query = steps.reduce((outer, { column }) => {
    const embed = embedIn(outer, column)
    if (!embed) throw new RestError('PGRST108', `'${column}' is not an embedded resource in this request`)
    return embed.query
  }, root)
  if (field) query.filters.push(parseFilter(field, text))
  else if (word === 'order') query.order = new Scanner('order', text).whole((s) => s.list(() => ordering(s)))
  else if (word === 'limit' || word === 'offset')
    query[word] = Number(new Scanner(word, text).whole((s) => s.need(/\d{1,15}/y)))
  else if (word) query.filters.push(parseGroup(word, text))
}

export function parseQuery(parameters: URLSearchParams): Query {
  // An empty `select` means the same as none.
  const query = queryOf(parseSelect(parameters.get('select') || '*'))
  for (const [name, text] of parameters) {
    if (!['select', 'columns', 'on_conflict'].includes(name)) apply(query, name, text)
  }
  return query
}

/** The list in `columns` or `on_conflict`. */
export const parseNames = (text: string) => new Scanner('columns parameter', text).whole((s) => s.list(() => s.name()))
