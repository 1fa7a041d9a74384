import { Button } from '@quendal/design-system/control-button'
import { AnswerRegion, ImportNotKept, ImportOutcomes, RowsSent, refusedRowsText, StopButton } from '../import-panel'
import { RefusalNotice } from '../notices'
import { LeftOutRows } from './left-out-rows'
import type { Making } from './make-table'
import { SilentService } from './silent-service'
import type { useMaking } from './use-making'

type Made = Extract<Making, { at: 'made' }>

/** The button that sends the rows which are not in the table yet. */
function goOnWords({ isFull, isEmpty, refused }: Made): string {
  if (isFull) return 'Try again'
  if (isEmpty) return 'Write the rows'
  return refused ? `Write ${refusedRowsText(refused)} again` : 'Write the other rows'
}

interface MadeReportProps {
  made: Made
  making: ReturnType<typeof useMaking>
  /** How many rows there are to write. */
  total: number
  /** The places of lines that were found but are no rows. */
  leftOut: readonly number[]
  onOpenTable: ((tableId: string) => unknown) | undefined
  onClose: (() => void) | undefined
}

/** Tells what has become of a new table and its rows, and goes on where some are missing. */
export function MadeReport({ made, making, total, leftOut, onOpenTable, onClose }: MadeReportProps) {
  const { isBusy, error } = making
  return (
    <AnswerRegion data-save-to-table-done="" className="outline-none flex min-w-0 flex-col gap-3">
      {!isBusy && (
        <p role="status" className="wrap-anywhere">
          {made.sentence}
        </p>
      )}
      <LeftOutRows places={leftOut} />
      {error && <RefusalNotice error={error} />}
      {isBusy && <RowsSent sent={making.sent} total={made.rest?.rows.length ?? total} isWriting />}
      {isBusy && !making.isSilent && (
        <div>
          <StopButton onStop={making.stop} />
        </div>
      )}
      <SilentService making={making} />
      <ImportOutcomes outcomes={making.outcomes} />
      {making.notKept && <ImportNotKept />}
      <div className="flex flex-wrap gap-2">
        {made.rest && (
          <Button
            wrap
            variant={made.refused ? 'outline' : 'primary'}
            busy={isBusy}
            disabled={isBusy}
            onClick={making.goOn}
          >
            {isBusy ? 'Writing the rows…' : goOnWords(made)}
          </Button>
        )}
        {onOpenTable && (
          <Button
            variant={made.rest && !made.refused ? 'outline' : 'primary'}
            onClick={() => onOpenTable(made.tableId)}
          >
            Open the table
          </Button>
        )}
        {onClose && (
          <Button variant="outline" onClick={() => onClose()}>
            Done
          </Button>
        )}
      </div>
    </AnswerRegion>
  )
}
