/*
 * Lets a person add rows to a table that already exists, if they wish after moving its present
 * rows to the archive. The choice is limited to ordinary tables on which the person's level is
 * high enough. Picking one shows an import panel for it; ticking the box starts a read of the held
 * rows and opens a question, and a yes archives them while the panel is away. The panel then comes
 * back under a new key. What was archived is remembered with its table's id, so it has no effect
 * on another table.
 */
import { Checkbox } from '@quendal/design-system/checkbox'
import { ConfirmDialog } from '@quendal/design-system/confirm'
import { InfoHint } from '@quendal/design-system/hints/info-hint'
import { formatCount } from '@quendal/kit/format'
import { inQuotes } from '@quendal/kit/text-direction'
import { isSystemTable, levelReaches, type RecordsError, type RecordTable, tableCatalogue } from '@quendal/records'
import { useId, useMemo, useRef, useState } from 'react'
import { ImportPanel, type ImportSource, PickOne } from '../import-panel'
import { RefusalNotice } from '../notices'
import { useMyLevels, type useOrganizationTables, useRecordsClient } from '../reads'
import { sharedNameDetails, useDataHomeTables } from '../record-picker'
import { archiveRows, heldRows } from './archive-rows'

const SECTIONS = ['tables', 'agent_outputs']

const byName = (one: RecordTable, other: RecordTable) => (one.name ?? '').localeCompare(other.name ?? '')

/** The tables that the person may add rows to. */
function useTablesToFill(read: ReturnType<typeof useOrganizationTables>) {
  // Memoized so that the list of ids made from it stays the same array between renders until the
  // tables are read anew.
  const offered = useMemo(
    () =>
      tableCatalogue(read.data ?? []).flatMap(({ section, table }) =>
        SECTIONS.includes(section) && !isSystemTable(table) ? [table] : [],
      ),
    [read.data],
  )
  const levels = useMyLevels(useMemo(() => offered.map(({ id }) => id), [offered]))
  // Asks for `edit_content` on each table, whether or not the table lets viewers add rows.
  // `filter` makes a new array, so the sort leaves the memoized list in its order.
  const tables = offered.filter(({ id }) => levelReaches(levels.data?.get(id), 'edit_content')).sort(byName)
  return {
    tables,
    // Until the levels of these tables have come, the former answer tells nothing about them.
    isReading: read.data === undefined || levels.data === undefined || levels.isFormer,
    error: read.error ?? levels.error,
    reload: read.error ? read.reload : levels.reload,
  }
}

/** Tables of one name are told apart, so that rows neither go into the wrong one nor are archived there. */
function useTableNames(): (table: RecordTable) => string {
  const { rows } = useDataHomeTables()
  const details = useMemo(() => sharedNameDetails(rows), [rows])
  // A name that needs no telling apart has no details, and the filter then leaves the name alone
  // without a trailing dot.
  return ({ id, name }) => [name || 'Untitled', details.get(id)].filter(Boolean).join(' · ')
}

interface Archived {
  /**
   * Compared with the picked table before the count is used or shown.
   */
  readonly tableId: string
  readonly count: number
}

/**
 * Zero is a success of its own, an empty table. For 1 it reads "1 row it held moved to the
 * archive, where it can be restored."
 */
function archivedText(count: number): string {
  if (count === 0) return 'The table held no rows, so nothing was archived.'
  const them = count === 1 ? 'it' : 'they'
  return `${formatCount(count)} ${count === 1 ? 'row' : 'rows'} it held moved to the archive, where ${them} can be restored. The rows below go in their place.`
}

interface AddToTableWayProps {
  tables: ReturnType<typeof useOrganizationTables>
  source: ImportSource
  /** Changes when other rows are chosen. */
  rowsKey: string
  choicePolicy?: string | undefined
  onSaved?: ((tableId: string, how: 'existing') => void) | undefined
  onOpenTable?: ((tableId: string) => unknown) | undefined
  onClose?: (() => void) | undefined
  /**
   * Held by the parent and reported through `onRunning`; while it is true, neither the table nor
   * the box can be changed.
   */
  isRunning: boolean
  onRunning(isRunning: boolean): void
}

export function AddToTableWay(props: AddToTableWayProps) {
  const { source, rowsKey, choicePolicy, onSaved, onOpenTable, onClose, isRunning, onRunning } = props
  const client = useRecordsClient()
  const { tables, isReading, error: readError, reload } = useTablesToFill(props.tables)
  const nameOf = useTableNames()
  const [tableId, setTableId] = useState('')
  // The box and the question share this flag, so "Keep them" also unticks the box.
  const [isReplacing, setReplacing] = useState(false)
  const [isArchiving, setArchiving] = useState(false)
  const [archived, setArchived] = useState<Archived>()
  const [error, setError] = useState<RecordsError>()
  // Right after a table's rows were archived, the same rows may come in again although the store knows them. Once they
  // are in, also by somebody else, it is right to refuse them.
  const [isForced, setForced] = useState(false)
  /** What the table held when the person was asked about it, also for another try long after. */
  const asked = useRef<ReturnType<typeof heldRows>>(undefined)
  // The hooks end here. Early returns follow, and React needs the same hooks in the same order at
  // every render.
  const id = useId()

  // Must come before the check for reading, or a first read that failed would show "Reading your
  // tables…" with no way to retry. An error that arrives while usable data is present leaves the
  // form standing.
  if (readError && isReading) return <RefusalNotice error={readError} onRetry={reload} />
  if (isReading) return <p role="status">Reading your tables…</p>
  if (tables.length === 0) {
    return <p>There is no table in this organization you can add rows to. Make a new one instead.</p>
  }

  const isArchived = archived?.tableId === tableId
  const table = tables.find(({ id }) => id === tableId)
  function ask(isWanted: boolean): void {
    // The read starts with the tick and not with the yes, so `archive` gets what was held when the
    // question came up. Unticking does not clear it, and a retry from the notice passes on the
    // same one.
    if (isWanted) asked.current = heldRows(client, tableId)
    setReplacing(isWanted)
  }
  async function archive(): Promise<void> {
    // Takes the import panel off the page until the archiving is over, so no import can be started
    // in between.
    setArchiving(true)
    setError(undefined)
    const { count = 0, error: refused, hasOthers } = await archiveRows(client, tableId, asked.current)
    // A run that stops halfway still counts. If 40 rows moved before a refusal and a retry moves
    // 10 more, the text says 50. A refusal with nothing moved leaves the former record alone,
    // while 0 without a refusal records an empty table.
    if (count > 0 || !refused) setArchived({ tableId, count: count + (isArchived ? archived.count : 0) })
    // Forcing takes a complete run with no rows of others reported; after a partial one, the
    // store's check for known rows stays in force.
    setForced(!refused && !hasOthers)
    setError(refused)
    setArchiving(false)
    setReplacing(false)
  }
  // Opening the filled table is preferred to closing. With neither callback this is undefined, and
  // the panel gets no `onDone`.
  const done = onOpenTable ? () => void onOpenTable(tableId) : onClose
  return (
    <div data-save-to-table-existing="" className="flex min-w-0 flex-col gap-3">
      <PickOne
        label="Which table to add the rows to"
        placeholder="Choose a table"
        value={tableId}
        options={tables.map((one) => ({ value: one.id, label: nameOf(one) }))}
        disabled={isArchiving || isRunning}
        onChange={(picked) => {
          // `archived` and `isForced` are left as they are: they count only while the picked table
          // is the archived one, so coming back to it finds them again.
          setTableId(picked)
          setReplacing(false)
          setError(undefined)
        }}
      />
      {tableId && (
        <div data-save-to-table-replace="" className="flex items-center gap-2 text-callout">
          {isArchived ? (
            <p>{archivedText(archived.count)}</p>
          ) : (
            <>
              <Checkbox
                id={id}
                size="sm"
                checked={isReplacing}
                disabled={isArchiving || isRunning}
                onCheckedChange={(next) => ask(next === true)}
              />
              <label htmlFor={id}>Replace existing rows</label>
              <InfoHint
                label="About Replace existing rows"
                text="Current rows move to the archive first, where they can be restored."
              />
            </>
          )}
        </div>
      )}
      <ConfirmDialog
        open={isReplacing && tableId !== '' && !isArchived}
        onOpenChange={(open) => !open && !isArchiving && setReplacing(false)}
        variant="destructive"
        title={`Move every row of ${table ? inQuotes(nameOf(table)) : 'this table'} to the archive?`}
        description="Restorable from Archived items"
        confirmLabel={isArchiving ? 'Archiving…' : 'Archive them'}
        cancelLabel="Keep them"
        busy={isArchiving}
        onConfirm={archive}
      />
      {error && <RefusalNotice error={error} onRetry={archive} />}
      {tableId && !isArchiving && (
        <ImportPanel
          key={`${tableId} ${rowsKey} ${isArchived && archived.count}`}
          tableId={tableId}
          source={source}
          force={isArchived && isForced}
          onRunning={(isImporting) => {
            // Whoever tried again to archive now would archive the new rows, also those of an import that breaks off.
            if (isImporting) setError(undefined)
            // Passed on for the end of an import as well as its start, since the parent's flag is
            // what unlocks the picker again.
            onRunning(isImporting)
          }}
          {...(choicePolicy && { choicePolicy })}
          onWrote={() => {
            // Ends the forcing but keeps `archived`, so the panel's key does not change and the
            // panel is not mounted anew right after writing.
            setForced(false)
            onSaved?.(tableId, 'existing')
          }}
          {...(done && { onDone: done })}
        />
      )}
    </div>
  )
}
