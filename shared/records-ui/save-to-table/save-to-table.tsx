import { RadioList } from '@quendal/design-system/radio-group'
import type { SaveSource } from '@quendal/rich-content/blocks/table-hooks'
import { useEffect, useRef, useState } from 'react'
import { useOrganizationTables } from '../reads'
import { AddToTableWay } from './add-to-table'
import { MadeReport } from './made-report'
import { NewTableWay } from './new-table'
import { RowsChoice } from './rows-choice'
import { RowsPreview } from './rows-preview'
import { useMaking } from './use-making'
import { useRowsToSave } from './use-rows-to-save'

export interface SaveToTableProps {
  source: SaveSource
  /** Which of the source's stretches is chosen first. */
  shapeIndex?: number
  onOpenTable?(tableId: string): unknown
  onSaved?(tableId: string, how: 'new' | 'existing'): void
  onClose?(): void
  /** Make the new table without waiting for the button. */
  makeAtOnce?: boolean
  /** How the organization takes new choices: `always_add`, `never_add`, or any other word for asking. */
  choicePolicy?: string
  className?: string
}

const NOTHING =
  'Nothing here reads as rows — a table, a list, lines of “Name: value”, CSV or pasted spreadsheet cells can be saved as a table.'

/** Saves the rows of a block as a new table, or into one that exists. */
export function SaveToTable(props: SaveToTableProps) {
  const { source, shapeIndex = 0, onOpenTable, onSaved, onClose, makeAtOnce = false, choicePolicy, className } = props
  const rows = useRowsToSave(source, shapeIndex)
  const tables = useTablesReadAnew()
  const making = useMaking(onSaved)
  const [way, setWay] = useState('new')
  const [isImporting, setImporting] = useState(false)

  async function make(): Promise<boolean> {
    if (!rows) return true
    const isMade = await making.make(rows.newTable)
    tables.reload()
    return isMade
  }
  const isMade = useRef(false)
  const isReady = makeAtOnce && rows !== undefined && tables.data !== undefined
  // biome-ignore lint/correctness/useExhaustiveDependencies: the table is made once, whatever changes afterwards.
  useEffect(() => {
    if (!isReady || isMade.current) return
    isMade.current = true
    void make()
  }, [isReady])

  if (!rows) {
    return (
      <div data-save-to-table="" className={className}>
        <p>{NOTHING}</p>
      </div>
    )
  }

  const { newTable, fresh } = rows
  const { phase, made } = making
  const isFixed = phase !== 'ready' || isImporting
  return (
    <div data-save-to-table="" className={`flex min-w-0 flex-col gap-4 ${className ?? ''}`}>
      <RowsChoice rows={rows} disabled={isFixed} />
      <RowsPreview saved={way === 'new' ? fresh : rows.saved} columns={newTable.columns} />
      {made && (phase === 'done' || phase === 'writing') ? (
        <MadeReport
          made={made}
          making={making}
          columns={newTable.columns}
          saved={fresh}
          onOpenTable={onOpenTable}
          // While rows are written there is "Stop", and nothing is done.
          onClose={phase === 'done' ? onClose : undefined}
        />
      ) : (
        <>
          <RadioList
            aria-label="Where to save these rows"
            value={way}
            onChange={setWay}
            options={[
              { value: 'new', label: 'A new table', disabled: isFixed },
              { value: 'existing', label: 'Add to table', disabled: isFixed },
            ]}
          />
          {way === 'new' ? (
            <NewTableWay rows={rows} making={making} onMake={make} />
          ) : (
            <AddToTableWay
              tables={tables}
              source={rows.importSource}
              rowsKey={`${rows.index} ${rows.split}`}
              choicePolicy={choicePolicy}
              onSaved={onSaved}
              onOpenTable={onOpenTable}
              onClose={onClose}
              isRunning={isImporting}
              onRunning={setImporting}
            />
          )}
        </>
      )}
    </div>
  )
}

/** The list may have been kept since an earlier dialog, which perhaps made a table. */
function useTablesReadAnew() {
  const tables = useOrganizationTables()
  const isOldList = useRef(tables.data !== undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the first list can be old.
  useEffect(() => {
    if (isOldList.current) tables.reload()
  }, [])
  return tables
}
