import { ViewCopy } from '@quendal/data-table/around/toolbar/view-copy'
import { useTable } from '@quendal/data-table/model/table-model'
import { Button } from '@quendal/design-system/control-button'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { type ReactNode, useRef } from 'react'
import { selectAllWords, selectedWords } from './selection-words'
import { useKeptSelection } from './use-kept-selection'

/** Says how many rows are ticked. It stands below the rows, so that the first tick moves none of them. */
export function SelectionBar() {
  const { selection, rows, settings } = useTable<unknown>()
  const { ids, idOf, total, isAllMatching, selectAllMatching, set } = selection
  const { noun = 'row', scopeKey } = selection.settings ?? {}
  const selected = useKeptSelection({
    rows: rows.loaded,
    selectedIds: ids,
    idOf,
    tableId: settings.tableId,
    scope: scopeKey,
  })
  if (ids.size === 0) return null
  const seen = rows.matching.filter((row) => ids.has(idOf(row))).length
  // Ticked rows that a search has hidden since are copied too, so the words tell of them.
  const words = selectedWords({ count: ids.size, unseen: ids.size - seen, total, isAllMatching, noun })
  return (
    <Bar>
      <span role="status" className="text-muted-foreground tabular-nums">
        {words}
      </span>
      {selectAllMatching && total !== undefined && (
        <Button variant="link" onClick={() => selectAllMatching()}>
          {selectAllWords(total, noun)}
        </Button>
      )}
      <Button variant="quiet" onClick={() => set([])}>
        Clear selection
      </Button>
      {/* Of all that match, some may never have come. */}
      {!isAllMatching && selected.length === ids.size && <ViewCopy selected={selected} extent={words} />}
    </Bar>
  )
}

function Bar({ children }: { children: ReactNode }) {
  const bar = useRef<HTMLDivElement>(null)
  // It goes when its own button clears the selection.
  useNextFocus(bar, '[data-orvek-table-selection-summary]')
  return (
    <div
      ref={bar}
      data-orvek-table-selection-summary=""
      className="sticky bottom-0 z-10 flex min-w-0 flex-wrap items-center gap-x-3 gap-y-1 border-t bg-background py-1 print:hidden"
    >
      {children}
    </div>
  )
}
