import { CreatablePicker } from '@quendal/design-system/creatable-picker'
import type { RecordsDataSource, TableSection } from '@quendal/records'
import { useState } from 'react'
import { RefusalLine } from '../notices'
import { ownRefusal } from '../refusals'
import { RECORDS_NOT_CONNECTED, type TableRead, useDataHomeTables } from './home-tables'
import { sharedNameDetails, tableEntries } from './table-entries'

export interface TableChooserProps {
  dataSource?: RecordsDataSource
  /** The id of the chosen table. */
  value?: string | null
  onChange(tableId: string): void
  disabled?: boolean
  /** A read that the caller already holds. */
  tables?: TableRead
  /** Offers these sections alone, and the table that is chosen. */
  only?: readonly TableSection[]
}

export function TableChooser({ tables, ...props }: TableChooserProps) {
  return tables ? <Chooser {...props} read={tables} /> : <ReadingChooser {...props} />
}

function ReadingChooser(props: Omit<TableChooserProps, 'tables'>) {
  const [round, setRound] = useState(0)
  const read = useDataHomeTables(props.dataSource, round)
  // Whoever opens the list after a failure wants it read again.
  return <Chooser {...props} read={read} onOpen={() => read.error && setRound(round + 1)} />
}

const WARNING = 'wrap-anywhere text-callout text-warning-ink'

interface ChooserProps extends Omit<TableChooserProps, 'tables'> {
  read: TableRead
  onOpen?(): void
}

function Chooser({ value, onChange, disabled, only, read, onOpen }: ChooserProps) {
  const { loading, error, rows } = read
  const entries = tableEntries(rows).entries.filter(
    ({ id, section }) => !only || only.includes(section) || id === value,
  )
  const hasSections = new Set(entries.map(({ section }) => section)).size > 1
  const details = sharedNameDetails(rows)
  const isUnavailable = Boolean(value) && !loading && !error && !rows.some(({ table_id }) => table_id === value)
  return (
    <div className="flex min-w-0 flex-col gap-2">
      <CreatablePicker
        value={value}
        options={entries.map(({ id, label, table, isList, group }) => {
          const name = isList ? label : table.table_name
          const detail = details.get(id)
          return {
            value: id,
            label: name,
            hint: table.organization_name,
            keywords: table.organization_name,
            ...(hasSections && { group }),
            ...(detail && {
              render: (
                <span className="flex min-w-0 flex-col">
                  <span className="truncate">{name}</span>
                  <span className="truncate text-caption-2 text-muted-foreground">{detail}</span>
                </span>
              ),
            }),
          }
        })}
        onSelect={onChange}
        onOpen={onOpen}
        placeholder={isUnavailable ? 'Table not available' : 'Choose a table'}
        searchPlaceholder="Search tables"
        noun="table"
        loading={loading}
        disabled={disabled}
        ariaLabel="Table"
      />
      {error === RECORDS_NOT_CONNECTED && <p className={WARNING}>{error}</p>}
      {error && error !== RECORDS_NOT_CONNECTED && (
        <RefusalLine error={ownRefusal('door', error, 'Try again in a moment.')} />
      )}
      {isUnavailable && <p className={WARNING}>This table is archived or not shared with you.</p>}
    </div>
  )
}
