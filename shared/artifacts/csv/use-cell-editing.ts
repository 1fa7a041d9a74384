import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { setDelimitedCell } from '@quendal/rich-content/artifacts/editors'
import { tellNotHeld, tellStaleChange } from '@quendal/rich-content/artifacts/fields/lost-changes'
import { useEffect, useMemo, useState } from 'react'
import { readCsvGrid } from './grid'

export interface CsvCell {
  /** The place among the rows under the header, however they are sorted. */
  readonly row: number
  readonly column: number
}

interface Edited extends CsvCell {
  /** The whole text when the person began to edit the cell. */
  readonly from: string
  readonly was: string
  readonly value: string
}

interface CellEditing {
  content: string
  delimiter: string
  /** Without it no cell can be edited: a change would be kept nowhere. */
  write: ((text: string) => void) | undefined
}

/** The grid, with what was committed since its text was drawn, and the one cell that is being edited. */
export function useCellEditing({ content, delimiter, write }: CellEditing) {
  const [committed, setCommitted] = useState({ content, text: content })
  const [edited, setEdited] = useState<Edited>()
  const text = committed.content === content ? committed.text : content
  const grid = useMemo(() => readCsvGrid(text, delimiter), [text, delimiter])

  // What was typed into a text that others have changed, or into a block that goes away, can still be copied.
  const typed = useLatestRef(edited && edited.value !== edited.was ? edited.value : undefined)
  const isStale = edited !== undefined && edited.from !== text
  useEffect(() => {
    if (!isStale) return
    if (typed.current !== undefined) tellStaleChange(typed.current)
    setEdited(undefined)
  }, [isStale, typed])
  useEffect(
    () => () => {
      if (typed.current !== undefined) tellStaleChange(typed.current)
    },
    [typed],
  )

  /** Ends the editing, and answers the whole text with the change in it. */
  function commit(): string {
    if (!edited) return text
    setEdited(undefined)
    const { row, column, value, was } = edited
    if (value === was || !grid.rows[row]) return text
    const next = setDelimitedCell(text, delimiter, row, column, value)
    if (next === text) {
      tellNotHeld(value)
      return text
    }
    setCommitted({ content, text: next })
    write?.(next)
    return next
  }

  function edit({ row, column }: CsvCell): void {
    const from = commit()
    const was = grid.rows[row]?.[column] ?? ''
    setEdited({ row, column, from, was, value: was })
  }

  return {
    grid,
    edited,
    edit: write && edit,
    type: (value: string) => setEdited((now) => now && { ...now, value }),
    commit,
    cancel: () => setEdited(undefined),
  }
}
