// Answers many proposals as a list, each row on its own.
import { ErrorActions } from '@quendal/design-system/errors'
import { sharedQuestion } from '../item-facts'
import { ProposalRow } from './proposal-row'
import type { ProposalRowsProps } from './props'
import { RowsTop } from './rows-top'
import { useRowKeys } from './use-row-keys'
import { type Rows, useRows } from './use-rows'

/**
 * One result of useRows is handed to the top, the rows and the batch end, so they all draw from
 * the same answers and the same cursor.
 */
export function ProposalRows(props: ProposalRowsProps) {
  const { view, empty } = props
  // Both hooks run before the early returns for loading and errors, because React needs the same
  // hooks in the same order at each render.
  const rows = useRows(props)
  useRowKeys(props, rows)

  if (view.status === 'loading') return <div className="orvek-sd-list-line" aria-busy="true" />
  if (view.status === 'error') {
    // A read error need not be an Error: the string 'offline' is shown as it is, and null or
    // undefined gives an empty message instead of the word 'null'.
    const message = String(view.readError instanceof Error ? view.readError.message : (view.readError ?? ''))
    return (
      <div className="orvek-sd-rows-refused" role="alert">
        {message}
        <ErrorActions message={message} operation="Read the rows" origin="design-system/ProposalRows" />
      </div>
    )
  }

  const { shown } = rows
  // Asked of the shown rows. When they share a question it stands once above the list, and the
  // rows leave out their kickers.
  const question = sharedQuestion(shown)
  return (
    <div ref={rows.root} className="orvek-sd orvek-sd-rows-stage" data-layout="fill" tabIndex={-1}>
      <RowsTop rows={rows} props={props} />
      {props.stale}
      {question && <p className="orvek-sd-many-question">{question}</p>}
      {shown.length === 0 ? (
        <div className="orvek-sd-many-empty">
          <b title={empty?.line}>
            {empty?.title ?? 'All done'}
            {empty?.line && <span className="orvek-sd-sr">. {empty.line}</span>}
          </b>
          {empty?.action}
          {props.endActions}
        </div>
      ) : (
        <ul className="orvek-sd-rows" aria-label="Proposals">
          {shown.map((row) => (
            <ProposalRow key={row.id} row={row} rows={rows} props={props} hasSharedQuestion={question !== undefined} />
          ))}
        </ul>
      )}
      {rows.isBatchDone && <BatchEnd rows={rows} props={props} />}
    </div>
  )
}

/**
 * Stands below the rows once rows.isBatchDone is set. While open rows remain it offers the next
 * batch; with none left it shows the host's empty title or 'All reviewed.' in place of the button.
 */
function BatchEnd({ rows, props }: { rows: Rows; props: ProposalRowsProps }) {
  const { open, batch, nextBatchSize, nextBatch } = rows
  return (
    <div className="orvek-sd-rows-between" data-testid="proposal-rows-between">
      <b>
        Batch {batch.at} done · {open.length} left
      </b>
      {open.length > 0 ? (
        <button type="button" className="orvek-sd-rows-next" aria-keyshortcuts="Enter" onClick={nextBatch}>
          Next {nextBatchSize} <kbd aria-hidden>Enter</kbd>
        </button>
      ) : (
        <span>{props.empty?.title ?? 'All reviewed.'}</span>
      )}
      {props.endActions}
    </div>
  )
}
