import type { ListOptions, WhereCondition } from '@quendal/data/entity'
import type { TableQueryState, TableSort } from '@quendal/data-table/rules/address/query-state'
import {
  type ColumnFilter,
  type DateFilter,
  EMPTY_CHOICE,
  NOT_EMPTY_CHOICE,
  NULL_CHOICE,
  type NumberFilter,
  type SelectFilter,
  type TextFilter,
} from '@quendal/data-table/rules/filters/column-filter'
import { boundText } from '@quendal/data-table/rules/filters/edit-filters'
import { isLayerComplete } from '@quendal/data-table/rules/filters/layers'
import { chosenValues, columnFilterActive } from '@quendal/data-table/rules/filters/match-column'
import { resolveTimeWindow } from '@quendal/data-table/rules/filters/time-windows'
import { amountIn } from '@quendal/data-table/rules/search/typed-amount'
import { typedDay } from '@quendal/data-table/rules/search/typed-day'
import { foldAccents } from '@quendal/kit/fold-accents'
import { inQuotes } from '@quendal/kit/text-direction'
import { withPlainDigits } from '@quendal/kit/written-number/plain-digits'
import type { AppletColumn, LabelledLink } from '../../contract'
import { holdsDays, isLinkColumn } from './column-types'

/** The links that are known of a column, each with the name that people read. */
export type KnownLinks = (column: AppletColumn) => readonly LabelledLink[]

type Conditions = readonly WhereCondition[]
/** Nothing where the source has no such question. */
type Asked = Conditions | undefined

function textConditions(column: string, { value, mode = 'contains', negated }: TextFilter): Asked {
  if (mode === 'empty' || mode === 'not_empty') {
    return [{ column, op: 'empty', value: (mode === 'empty') !== Boolean(negated) }]
  }
  return mode === 'contains' && !negated ? [{ column, op: 'contains', value: value.trim() }] : undefined
}

const idsOf = (links: readonly LabelledLink[]) => [...new Set(links.map(({ id }) => id))]

function choiceConditions(column: AppletColumn, filter: SelectFilter, linksOf: KnownLinks): Asked {
  const { key, choices } = column
  const chosen = chosenValues(filter)
  if (chosen.includes(NOT_EMPTY_CHOICE)) {
    return chosen.length === 1 ? [{ column: key, op: 'empty', value: Boolean(filter.negated) }] : undefined
  }
  const valuesOf = (label: string): readonly unknown[] => {
    if (['', EMPTY_CHOICE, NULL_CHOICE].includes(label)) return [null]
    if (isLinkColumn(column)) return idsOf(linksOf(column).filter((link) => link.label === label))
    return choices?.flatMap((choice) => (choice.label === label ? choice.value : [])) ?? [label]
  }
  const values = chosen.map(valuesOf)
  // A name that leads nowhere would else let rows through that the person has excluded, or the other way round.
  if (values.some(({ length }) => length === 0)) return undefined
  return [{ column: key, op: filter.negated ? 'not_in' : 'in', value: values.flat() }]
}

function numberConditions(column: string, { op, min, max, negated }: NumberFilter): Asked {
  if (negated) return undefined
  if (op === 'empty' || op === 'not_empty') return [{ column, op: 'empty', value: op === 'empty' }]
  const bound = (compared: WhereCondition['op'], value: number | undefined): Conditions =>
    value === undefined ? [] : [{ column, op: compared, value }]
  if (op === 'ne') return [...bound('neq', min), { column, op: 'empty', value: false }]
  return [...bound(op === 'gt' ? 'gt' : 'gte', min), ...bound(op === 'lt' ? 'lt' : 'lte', max)]
}

/** The first day that begins at the moment or later, as the clocks here show it. */
function firstDayFrom(moment: string): string {
  const [day = '', time] = boundText(moment).split('T')
  return time === '00:00' ? day : new Date(Date.parse(day) + 86_400_000).toISOString().slice(0, 10)
}

function dateConditions(column: AppletColumn, filter: DateFilter): Asked {
  const { since, until } = resolveTimeWindow(filter)
  const bound = (op: 'gte' | 'lt', moment: string | undefined): Conditions =>
    moment === undefined ? [] : [{ column: column.key, op, value: holdsDays(column) ? firstDayFrom(moment) : moment }]
  return [...bound('gte', since), ...bound('lt', until)]
}

function conditionsOf(column: AppletColumn | undefined, filter: ColumnFilter, linksOf: KnownLinks): Asked {
  if (!column) return undefined
  switch (filter.kind) {
    case 'text':
      return textConditions(column.key, filter)
    case 'select':
      return choiceConditions(column, filter, linksOf)
    case 'number':
      return numberConditions(column.key, filter)
    case 'date':
      return dateConditions(column, filter)
    case 'boolean': {
      const wanted = filter.value !== Boolean(filter.negated)
      // An empty box counts as unticked.
      return [{ column: column.key, op: 'in', value: wanted ? [true] : [false, null] }]
    }
  }
}

const sortOf = (column: AppletColumn | undefined, { direction }: TableSort): ListOptions['sort'] =>
  // A source can't sort by the names of links.
  column && !isLinkColumn(column) ? [{ column: column.key, direction }] : undefined

export interface SourceQuestion {
  readonly options: ListOptions
  /** False: the table still has to look through the rows that come, and sees no others. */
  readonly isWhole: boolean
  readonly missed?: Missed
}

/** A source looks for what it stores, letter by letter. People type "emile" and "30.12.2026". */
interface Missed {
  /** What it doesn't find for that, as a sentence. */
  readonly omission: string
  /** Asks for all that it would have missed. */
  readonly options: ListOptions
}

export const SEARCHED_AS_STORED = 'Dates and amounts are searched as they are stored, such as 2026-03-05.'

function missedLinks(
  search: string,
  columns: readonly AppletColumn[],
  linksOf: KnownLinks,
): { readonly name: string; readonly condition: WhereCondition } | undefined {
  const sought = foldAccents(search)
  for (const column of columns.filter(isLinkColumn)) {
    const alike = linksOf(column).filter(({ label }) => label && foldAccents(label).includes(sought))
    const missed = alike.find(({ label }) => !label?.toLowerCase().includes(search.toLowerCase()))
    if (missed?.label) return { name: missed.label, condition: { column: column.key, op: 'in', value: idsOf(alike) } }
  }
  return undefined
}

/** As stores write numbers. A text of other words is looked for as it stands, since they may hold it in the same digits. */
function searchToSend(search: string): string {
  const plain = withPlainDigits(search)
  return /^[\d.]+$/.test(plain) ? plain : search
}

/** The search for an amount in the form in which stores write it: "1.234,50 €" is 1234.5. */
function typedNumber(search: string): string | undefined {
  const amount = amountIn(search)
  return amount && `${amount.whole || 0}${amount.fraction.replace(/\.?0+$/, '')}`
}

/** What a person asks of a table, on top of what the applet asks of the source, as far as the source can answer it. */
export function sourceQuestion(
  own: ListOptions,
  state: TableQueryState,
  columns: readonly AppletColumn[],
  linksOf: KnownLinks,
): SourceQuestion {
  const columnOf = (key: string) => columns.find((column) => column.key === key)
  const conditions = Object.entries(state.columnFilters).flatMap(([key, filter]) =>
    filter && columnFilterActive(filter) ? [conditionsOf(columnOf(key), filter, linksOf)] : [],
  )
  const search = state.search.trim()
  const canSearch = !own.search && state.searchMatchMode === 'contains' && (state.searchScope ?? 'all') === 'all'
  const sort = state.sort && sortOf(columnOf(state.sort.id), state.sort)
  const isWhole =
    conditions.every((asked) => asked !== undefined) &&
    (search === '' || canSearch) &&
    (state.sort === null || Boolean(sort)) &&
    state.anyOf.trim() === '' &&
    !state.layeredFilters.some(isLayerComplete)
  const where = [...(own.where ?? []), ...conditions.flatMap((asked) => asked ?? [])]
  const optionsWith = (more: readonly WhereCondition[]): ListOptions => ({
    ...own,
    ...(where.length + more.length > 0 && { where: [...where, ...more] }),
    ...(sort && { sort }),
  })
  const searches = search !== '' && canSearch
  const sent = searchToSend(search)
  const missed = (): Missed | undefined => {
    const links = missedLinks(search, columns, linksOf)
    if (links) {
      const omission = `Names such as ${inQuotes(links.name)} are only found with their accents.`
      return { omission, options: optionsWith([links.condition]) }
    }
    const stored = typedDay(search) ?? typedNumber(search)
    if (stored === undefined || stored === sent) return undefined
    return { omission: SEARCHED_AS_STORED, options: { ...optionsWith([]), search: stored } }
  }
  return {
    options: { ...optionsWith([]), ...(searches && { search: sent }) },
    isWhole,
    missed: searches ? missed() : undefined,
  }
}
