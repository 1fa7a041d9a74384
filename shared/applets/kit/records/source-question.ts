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
import type { AppletColumn } from '../../contract'
import { holdsDays, isLinkColumn } from './column-types'

/** The ids of the links in a column that have this name. */
export type LinkIds = (column: AppletColumn, label: string) => readonly string[]

type Conditions = readonly WhereCondition[]
/** Nothing where the source has no such question. */
type Asked = Conditions | undefined

function textConditions(column: string, { value, mode = 'contains', negated }: TextFilter): Asked {
  if (mode === 'empty' || mode === 'not_empty') {
    return [{ column, op: 'empty', value: (mode === 'empty') !== Boolean(negated) }]
  }
  return mode === 'contains' && !negated ? [{ column, op: 'contains', value: value.trim() }] : undefined
}

function choiceConditions(column: AppletColumn, filter: SelectFilter, linkIds: LinkIds): Asked {
  const { key, choices } = column
  const chosen = chosenValues(filter)
  if (chosen.includes(NOT_EMPTY_CHOICE)) {
    return chosen.length === 1 ? [{ column: key, op: 'empty', value: Boolean(filter.negated) }] : undefined
  }
  const valuesOf = (label: string): readonly unknown[] => {
    if (['', EMPTY_CHOICE, NULL_CHOICE].includes(label)) return [null]
    if (isLinkColumn(column)) return linkIds(column, label)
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

function conditionsOf(column: AppletColumn | undefined, filter: ColumnFilter, linkIds: LinkIds): Asked {
  if (!column) return undefined
  switch (filter.kind) {
    case 'text':
      return textConditions(column.key, filter)
    case 'select':
      return choiceConditions(column, filter, linkIds)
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
}

/** What a person asks of a table, on top of what the applet asks of the source, as far as the source can answer it. */
export function sourceQuestion(
  own: ListOptions,
  state: TableQueryState,
  columns: readonly AppletColumn[],
  linkIds: LinkIds,
): SourceQuestion {
  const columnOf = (key: string) => columns.find((column) => column.key === key)
  const conditions = Object.entries(state.columnFilters).flatMap(([key, filter]) =>
    filter && columnFilterActive(filter) ? [conditionsOf(columnOf(key), filter, linkIds)] : [],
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
  return {
    options: {
      ...own,
      ...(where.length > 0 && { where }),
      ...(search !== '' && canSearch && { search }),
      ...(sort && { sort }),
    },
    isWhole,
  }
}
