/*
 * Turns a table's settings into settings that show active rows, archived rows or all of them.
 * `useArchiveState` holds the choice and the restores under way. `useArchivedRows` splits and
 * counts the data where that is done locally, then hands everything to `withArchivedRows`. Much of
 * the work goes into keeping lists and callbacks identical between draws.
 */
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { type ArchiveFilterValue, DEFAULT_ARCHIVE_FILTER } from '@quendal/design-system/archive-filter'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { errorSentenceOf, FALLBACK_ERROR_SENTENCE } from '@quendal/kit/error-sentences'
import { useMemo, useRef, useState } from 'react'
import { type ArchiveState, withArchivedRows } from './with-archived-rows'

type Rows<Row> = OrvekDataTableProps<Row>['data']

/**
 * Rows are compared by identity and in order. The lengths must be compared first, since `every`
 * alone would accept `[a]` against `[a, b]`. An absent list differs from an empty one.
 */
const isSameList = <Row>(one: Rows<Row>, other: Rows<Row>) =>
  one === other || (one?.length === other?.length && (one ?? []).every((row, place) => row === other?.[place]))

/** Hosts write their test anew at every draw. The rows must stay the same list, or all of them would be sorted again. */
function useSameList<Row>(rows: Rows<Row>): Rows<Row> {
  const [kept, setKept] = useState(rows)
  if (isSameList(kept, rows)) return kept
  // Setting state while drawing makes React draw again at once. That ends when the next list holds
  // the same rows as the kept one.
  setKept(rows)
  return rows
}

function useArchiveState<Row>({ archived, getRowId }: OrvekDataTableProps<Row>): ArchiveState<Row> {
  const [own, setOwn] = useState<ArchiveFilterValue>(archived?.value ?? DEFAULT_ARCHIVE_FILTER)
  const [restoring, setRestoring] = useState<ReadonlySet<string>>(new Set())
  const [failure, setFailure] = useState<string>()
  // A ref changes at once, while `restoring` changes only with the next draw. Two quick clicks on
  // one row would otherwise both call `onRestore`.
  const underWay = useRef(new Set<string>())
  const latest = useLatestRef({ archived, getRowId })
  // Made once, since the steps read the host's settings through `latest` when they run.
  const steps = useMemo(
    () => ({
      choose(value: ArchiveFilterValue) {
        setOwn(value)
        latest.current.archived?.onValueChange?.(value)
      },
      async restore(row: Row) {
        const id = latest.current.getRowId(row)
        if (underWay.current.has(id)) return
        underWay.current.add(id)
        // React ignores a set that is the same object, so it is given a copy.
        setRestoring(new Set(underWay.current))
        setFailure(undefined)
        try {
          await latest.current.archived?.onRestore?.(row)
        } catch (thrown) {
          setFailure(errorSentenceOf(thrown) ?? FALLBACK_ERROR_SENTENCE)
        }
        // Reached after success and failure alike, so that a failed row can be tried again.
        underWay.current.delete(id)
        setRestoring(new Set(underWay.current))
      },
    }),
    [latest],
  )
  // A value from the host wins over the person's own choice.
  const value = archived?.value ?? own
  return useMemo(() => ({ value, restoring, failure, ...steps }), [value, restoring, failure, steps])
}

/** Leaves out the archived rows, or all others, as the person chose. */
export function useArchivedRows<Row>(settings: OrvekDataTableProps<Row>): OrvekDataTableProps<Row> {
  const { archived, data } = settings
  const state = useArchiveState(settings)
  const { value } = state
  // A missing `source` counts as local. With another source the data passes through unsplit and
  // the host's counts are used.
  const isLocal = archived?.isArchived !== undefined && (archived.source ?? 'local') === 'local'
  const isArchived = isLocal ? archived.isArchived : undefined
  const found = useMemo(() => {
    if (!isArchived || !data) return undefined
    // The test runs once per row. With `ben` archived out of `ada`, `ben` and `cy`, the counts are
    // 2 active, 1 archived and 3 in all, whichever is chosen.
    const inArchive = data.filter((row) => isArchived(row))
    const chosen = new Set(inArchive)
    const active = data.filter((row) => !chosen.has(row))
    return {
      rows: value === 'all' ? data : value === 'archived' ? inArchive : active,
      counts: { active: active.length, archived: inArchive.length, all: data.length },
    }
  }, [data, isArchived, value])
  const chosen = useSameList(found?.rows)
  const rows = found ? chosen : data
  return useMemo(
    () => withArchivedRows(settings, state, { rows, counts: found?.counts ?? settings.archived?.counts }),
    [settings, state, rows, found],
  )
}
