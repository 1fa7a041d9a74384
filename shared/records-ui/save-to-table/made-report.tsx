import { Button } from '@quendal/design-system/control-button'
import { useMemo } from 'react'
import { AnswerRegion, ImportNotKept, ImportOutcomes, RowsSent, refusedRowsText, StopButton } from '../import-panel'
import { RefusalNotice } from '../notices'
import type { ColumnSetup, SavedRows } from './column-setup'
import { LeftOutRows } from './left-out-rows'
import type { Making } from './make-table'
import { readingOf } from './reading-of'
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
  columns: readonly ColumnSetup[]
  saved: SavedRows
  onOpenTable: ((tableId: string) => unknown) | undefined
  onClose: (() => void) | undefined
}

/** Tells what has become of a new table and its rows, and goes on where some are missing. */
export function MadeReport({ made, making, columns, saved, onOpenTable, onClose }: MadeReportProps) {
  const { isBusy, error } = making
  // Whoever had the table made at once has read nothing of this yet.
  const readings = useMemo(() => columns.flatMap((column) => readingOf(column, saved) ?? []), [columns, saved])
  return (
    <AnswerRegion data-save-to-table-done="" className="outline-none flex min-w-0 flex-col gap-3">
      {!isBusy && (
        <p role="status" className="wrap-anywhere">
          {made.sentence}
        </p>
      )}
      <LeftOutRows places={saved.leftOut ?? []} />
      {readings.length > 0 && <p className="wrap-anywhere text-callout">{readings.join(' ')}</p>}
      {error && <RefusalNotice error={error} />}
      {isBusy && <RowsSent sent={making.sent} total={made.rest?.rows.length ?? saved.rows.length} isWriting />}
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
