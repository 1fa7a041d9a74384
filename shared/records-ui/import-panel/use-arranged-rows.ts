import { useMemo } from 'react'
import type { RowArrangement } from '../import-runs'
import { arrangeRows, flaggedRows, suggestCombination, withoutLeftOut } from './arrange-rows'
import type { ImportSource } from './plan'
import type { ImportState } from './use-import-state'

const NO_ROWS: readonly number[] = []

/** The rows as the person's choices combine them and leave them out. */
export function useArrangedRows(
  parsed: ImportSource['parsed'],
  { choices, stopped }: ImportState,
  titleHeader: string | undefined,
) {
  const { leftOut } = choices
  const keptHeaders = useMemo(() => parsed.headers.filter((header) => !leftOut.has(header)), [parsed, leftOut])
  const combination = useMemo(() => {
    const flagged = new Set(flaggedRows(parsed.rows, keptHeaders))
    const rows = parsed.rows.filter((_, index) => !flagged.has(index))
    return suggestCombination({ headers: keptHeaders, rows }, titleHeader)
  }, [parsed, keptHeaders, titleHeader])

  // What an import has begun with stays until it is finished, since it goes on by the number of its rows.
  const combines = combination.namesRepeat && (choices.combine ?? combination.suggestion) === 'combine'
  const combinedBy = stopped ? stopped.arrangement.combinedBy : combines ? titleHeader : undefined
  const wholeRows = useMemo(() => arrangeRows(parsed, combinedBy), [parsed, combinedBy])
  const flagged = useMemo(() => flaggedRows(wholeRows.rows, keptHeaders), [wholeRows, keptHeaders])
  const arrangement: RowArrangement = stopped?.arrangement ?? {
    ...(combinedBy !== undefined && { combinedBy }),
    leftOut: choices.leavesOutFlagged ? flagged : NO_ROWS,
    titleFromLink: choices.titleFromLink,
  }
  const { leftOut: outRows, again } = arrangement
  const arranged = useMemo(
    () => withoutLeftOut(wholeRows, { leftOut: outRows, ...(again && { again }) }),
    [wholeRows, outRows, again],
  )
  const { rows } = arranged
  // A few rows alone may read as dates of another order than all of them did.
  const dateRows = useMemo(
    () => (again ? withoutLeftOut(wholeRows, { leftOut: outRows }).rows : rows),
    [wholeRows, outRows, again, rows],
  )
  const allRows = rows.length - outRows.length
  return {
    combination,
    combinedBy,
    flagged,
    arrangement,
    arranged,
    dateRows,
    allRows,
    /** How many are sent. */
    total: again?.length ?? allRows,
  }
}

export type ArrangedImport = ReturnType<typeof useArrangedRows>
