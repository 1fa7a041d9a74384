import { isFiltered } from '@quendal/data-table/model/rows/use-table-query'
import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import { MOST_DRILLED_ROWS } from '@quendal/data-table/rules/drill/vocabulary'
import type { AppletColumn } from '../../contract'
import type { ListFacts } from '../rows/list-facts'
import { type KnownLinks, type SourceQuestion, sourceQuestion } from './source-question'

/** Of a longer list, the source itself searches, filters and sorts. */
const MOST_HELD = 10_000

/** Sources don't group rows as the table does, so it reads as many as it can group. */
const MOST_GROUPED = MOST_DRILLED_ROWS

/** An applet reads its list page by page, but whoever searches or sorts means all rows. */
type RowsFrom =
  /** What the applet has read, which is all that is wanted. */
  | { readonly from: 'applet' }
  /** All of a list that is short enough for the table to look through. */
  | { readonly from: 'whole list'; readonly upTo: number }
  | { readonly from: 'source'; readonly question: SourceQuestion }

const FROM_APPLET: RowsFrom = { from: 'applet' }

export const asksAnything = (state: TableQueryState): boolean => isFiltered(state) || state.sort !== null

type ListLength = Pick<ListFacts, 'options' | 'total' | 'hasMore'>

const mostHeld = (isGrouped: boolean) => (isGrouped ? MOST_GROUPED : MOST_HELD)

/** Too long for the table to hold. Of what was put away, sources only give one page after another. */
export const isLongList = (list: ListLength | undefined, isGrouped: boolean): boolean =>
  list !== undefined && (list.total ?? 0) > mostHeld(isGrouped) && !list.options.archived

export interface WantedRows {
  /** What a person asks of the table. */
  readonly state: TableQueryState
  /** The table groups the rows, and so adds up what it has. */
  readonly isGrouped: boolean
  /** All rows are wanted, also while nothing is asked: for the choices of a filter. */
  readonly needsAll: boolean
}

export function rowsFrom(
  list: ListLength | undefined,
  { state, isGrouped, needsAll }: WantedRows,
  columns: readonly AppletColumn[],
  linksOf: KnownLinks,
): RowsFrom {
  if (!list?.hasMore) return FROM_APPLET
  if (isLongList(list, isGrouped)) {
    if (!asksAnything(state)) return FROM_APPLET
    return { from: 'source', question: sourceQuestion(list.options, state, columns, linksOf) }
  }
  return needsAll || isGrouped || asksAnything(state) ? { from: 'whole list', upTo: mostHeld(isGrouped) } : FROM_APPLET
}
