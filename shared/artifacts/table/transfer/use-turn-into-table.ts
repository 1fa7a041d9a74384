import { nap } from '@quendal/kit/nap'
import type { TableCells } from '@quendal/rich-content/artifacts/editors'
import { useOpenDataTable, useOpenSaveToTable } from '@quendal/rich-content/blocks/table-hooks'
import { useRef, useState } from 'react'
import { plainTable } from './table-source'

export interface SaveAsTableOptions {
  readonly title?: string
  /** Looks for a better title, if there is one. */
  resolveTitle?(): Promise<string | null | undefined>
  onSaved?(tableId: string, how: 'new' | 'existing'): void
}

const LONGEST_LOOKUP_MS = 10_000

/** A table with other columns or another number of rows is another one. */
const signatureOf = ({ headers, rows }: TableCells) => `${headers.join('\u0001')}\u0002${rows.length}`

/** Makes a table's rows one of the organization's own tables. What they were searched and filtered for is `narrowedTo`. */
export function useTurnIntoTable(
  table: TableCells,
  options: SaveAsTableOptions,
  titleAbove: () => string | undefined,
  narrowedTo: string,
) {
  const open = useOpenSaveToTable()
  const openTable = useOpenDataTable()
  const [saved, setSaved] = useState<{ readonly signature: string; readonly tableId: string }>()
  const [busy, setBusy] = useState(false)
  const isBusy = useRef(false)
  const signature = signatureOf(table) + narrowedTo
  const savedTableId = saved?.signature === signature ? saved.tableId : undefined

  async function titleNow(): Promise<string | undefined> {
    const title = options.title ?? titleAbove()
    if (!options.resolveTitle) return title
    setBusy(true)
    try {
      // A silent service must not keep anybody from saving.
      return (await Promise.race([options.resolveTitle(), nap(LONGEST_LOOKUP_MS).then(() => undefined)])) ?? title
    } catch (failure) {
      console.warn('[table] the title could not be looked up', failure)
      return title
    } finally {
      setBusy(false)
    }
  }

  async function save(makeAtOnce: boolean): Promise<void> {
    if (!open || isBusy.current) return
    isBusy.current = true
    try {
      const title = await titleNow()
      open({
        grid: plainTable(table),
        title: title ?? null,
        ...(makeAtOnce && { makeAtOnce }),
        onSaved(tableId, how) {
          setSaved({ signature, tableId })
          options.onSaved?.(tableId, how)
        },
      })
    } finally {
      isBusy.current = false
    }
  }

  return {
    available: Boolean(open) && table.headers.length > 0,
    savedTableId,
    busy,
    turn: () => (savedTableId === undefined ? save(true) : openTable(savedTableId)),
    choose: () => save(false),
  }
}
