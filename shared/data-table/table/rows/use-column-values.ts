/*
 * Keeps the values that column filters offer, by column id, and counts them when `load` is called.
 * They come from the loaded rows, or from the source in the settings when those rows aren't all
 * there are. Each load has a number per column, so a late answer can't overwrite a newer one.
 */
import { useTable } from '@quendal/data-table/model/table-model'
import { filterValueOf } from '@quendal/data-table/rules/columns/read-column'
import {
  countFacets,
  coversAllRows,
  type FacetSummary,
  facetErrorSentence,
} from '@quendal/data-table/rules/filters/facets'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useCallback, useRef, useState } from 'react'

/**
 * `data` is null during a first load, after a failure, and where no list is offered; `loading` and
 * `error` tell these apart.
 */
interface ColumnValues {
  readonly loading: boolean
  readonly data: FacetSummary | null
  readonly error?: string
}

export interface ColumnValuesStore {
  /** By column id, of the filters that were opened. */
  readonly known: ReadonlyMap<string, ColumnValues>
  load(columnId: string): void
}

/**
 * Goes only to the source. Counting the loaded rows gets the limit of the settings as it is, even
 * undefined.
 */
const DEFAULT_LIMIT = 200
/** More values, blanks counted as one, are found quicker by their text. */
const MOST_UNASKED = 14

/** The counted values of columns, which their filters offer. Each opening counts anew. */
export function useColumnValues(): ColumnValuesStore {
  const table = useTable<unknown>()
  const latest = useLatestRef(table)
  const loads = useRef(new Map<string, number>())
  const [known, setKnown] = useState<ReadonlyMap<string, ColumnValues>>(new Map())

  const load = useCallback(
    (columnId: string) => {
      // Read from the ref at the time of the call, so `load` can stay the same function and still
      // count the present rows.
      const { settings, rows, columns, query } = latest.current
      const { facets } = settings
      const column = columns.byId.get(columnId)
      if (!column) return
      const put = (values: ColumnValues) => setKnown((before) => new Map(before).set(columnId, values))
      const read = (row: unknown) => filterValueOf(row, column)
      const count = (complete: boolean, limit?: number) => countFacets(columnId, rows.loaded, read, { limit, complete })
      // Raised for counts that end at once too. If load 1 is still waiting when load 2 starts, the
      // answer to 1 finds the number 2 and is dropped.
      const number = (loads.current.get(columnId) ?? 0) + 1
      loads.current.set(columnId, number)

      // Without facet settings, only a short list is offered: 14 values and no blanks pass, 14
      // values with blanks make 15 and give null. So does a column with a list in any loaded row.
      if (!facets || facets.enabled === false) {
        const data = count(coversAllRows(rows.loaded.length, rows.total ?? rows.loaded.length))
        const isLong = data.distinctCount + Number(data.blank > 0) > MOST_UNASKED
        const hasLists = rows.loaded.some((row) => Array.isArray(read(row)))
        put({ loading: false, data: isLong || hasLists ? null : data })
        return
      }
      const isComplete = coversAllRows(rows.loaded.length, facets.totalRows)
      const { source, limit } = facets
      if (isComplete || !source) {
        put({ loading: false, data: count(isComplete, limit) })
        return
      }
      // Earlier values stay on show while the new ones load.
      setKnown((before) => new Map(before).set(columnId, { loading: true, data: before.get(columnId)?.data ?? null }))
      const isNewest = () => loads.current.get(columnId) === number
      const ask = async () => {
        await Promise.resolve()
        return source({ columnId, search: query.state.search, limit: limit ?? DEFAULT_LIMIT })
      }
      ask().then(
        (answer) => {
          if (!isNewest()) return
          // A source may answer with nothing; then the loaded rows are counted and marked as
          // incomplete.
          const data: FacetSummary = answer ? { ...answer, answeredBy: 'source', complete: true } : count(false, limit)
          put({ loading: false, data })
        },
        (failure) => {
          if (isNewest()) put({ loading: false, data: null, error: facetErrorSentence(failure) })
        },
      )
    },
    [latest],
  )
  return { known, load }
}
