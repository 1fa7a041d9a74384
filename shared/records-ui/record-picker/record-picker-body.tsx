import { tableRecordAddressProblem } from '@quendal/content-ir/addresses'
import { Button } from '@quendal/design-system/control-button'
import { ErrorActions } from '@quendal/design-system/errors'
import { lazyWithRecovery } from '@quendal/kit/lazy'
import type { RecordAddressValue } from '@quendal/records/record-address'
import { Suspense, useState } from 'react'
import { usePagePerson } from '../reads'
import { TableChooser } from './table-chooser'
import { TableRecordsScope } from './table-records-scope'
import { useKindDataSource } from './use-kind-data-source'

export const NO_RECORDS_HERE = 'This app has no database connection, so records cannot be chosen here.'

const TABLE_NOT_REACHED = 'The records of this table could not be reached. Choose it again in a moment.'

const RecordAddressPick = lazyWithRecovery(async () => ({
  default: (await import('../record-entry')).RecordAddressPick,
}))

function Problem({ sentence }: { sentence: string }) {
  return (
    <div className="flex flex-wrap items-center gap-2">
      <p role="alert" className="wrap-anywhere text-callout text-warning-ink">
        {sentence}
      </p>
      <ErrorActions message={sentence} origin="rich-content/RecordPicker" />
    </div>
  )
}

interface RecordPickerBodyProps {
  onPick(address: RecordAddressValue): void
  onCancel(): void
}

/** Puts a pointer at a record into a text: first its table is chosen, then the record. */
export default function RecordPickerBody(props: RecordPickerBodyProps) {
  // What was read and chosen is one person's.
  return <Body key={usePagePerson()} {...props} />
}

function Body({ onPick, onCancel }: RecordPickerBodyProps) {
  const source = useKindDataSource()
  const [tableId, setTableId] = useState<string>()
  const [choices, setChoices] = useState(0)
  const [address, setAddress] = useState<RecordAddressValue>()
  const [problem, setProblem] = useState<string | null>(null)

  function chooseTable(id: string): void {
    setTableId(id)
    setChoices(choices + 1)
    setAddress(undefined)
    setProblem(null)
  }

  function insert(): void {
    const found = tableRecordAddressProblem(address)
    setProblem(found)
    if (!found && address) onPick(address)
  }

  return (
    <div data-testid="kind-picker" className="flex min-w-0 flex-col gap-3">
      {source.state === 'none' && <Problem sentence={NO_RECORDS_HERE} />}
      {source.state === 'ready' && (
        <>
          <TableChooser dataSource={source.dataSource} value={tableId} onChange={chooseTable} />
          <TableRecordsScope
            // Choosing the same table again looks for it again.
            key={choices}
            dataSource={source.dataSource}
            userId={source.userId}
            tableId={tableId}
            unavailable={<Problem sentence={TABLE_NOT_REACHED} />}
          >
            <Suspense fallback={null}>
              <RecordAddressPick tableId={tableId ?? ''} address={address} onChange={setAddress} />
            </Suspense>
          </TableRecordsScope>
        </>
      )}
      {problem && <Problem sentence={problem} />}
      <div className="flex flex-wrap justify-end gap-2">
        <Button type="button" variant="quiet" onClick={() => onCancel()}>
          Cancel
        </Button>
        <Button
          type="button"
          variant="primary"
          data-testid="kind-picker-insert"
          disabled={!address}
          onClick={() => insert()}
        >
          Insert
        </Button>
      </div>
    </div>
  )
}
