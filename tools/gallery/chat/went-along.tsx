/*
 * Lists the context values of a message, one line per row, after `applyReceiptToRows` has worked
 * the service's receipt into the rows. Size and decider come straight from the row, while the
 * badge gets its words from `receivedOf` and its tone from `include`.
 */
import { ControlBadge } from '@quendal/design-system/badge'
import { applyReceiptToRows, formatChars, type ResolvedContextRow } from '@quendal/intelligence/context/rules'
import type { ServerRecord } from '@quendal/intelligence/turn'

const DECIDERS = { default: 'the usual rule', agent: 'the agent', page: 'the page', you: 'you' } as const

/**
 * The order counts: a row with `delivered` says what was received even if it also has `onRequest`,
 * and `include` decides only when both are missing.
 */
function receivedOf({ delivered, onRequest, include }: ResolvedContextRow): string {
  if (delivered) return `Received ${formatChars(Number(delivered.chars))}`
  if (onRequest) return `Can ask for ${formatChars(Number(onRequest.chars))}`
  return include ? 'Not told yet' : 'Received nothing'
}

/** Each value that could go along with a message: its size, who has decided about it, and what the service received. */
export function WentAlong({
  rows,
  receipt,
}: {
  rows: readonly ResolvedContextRow[]
  receipt: ServerRecord | null | undefined
}) {
  return (
    <ul className="flex w-full min-w-0 flex-col gap-2">
      {applyReceiptToRows(rows, receipt).map((row) => (
        <li key={`${row.surfaceKey} ${row.key}`} className="flex min-w-0 flex-wrap items-baseline gap-x-3 gap-y-1">
          <span className="min-w-0 text-body wrap-anywhere">{row.label}</span>
          <span className="text-callout text-label-secondary">
            {formatChars(row.chars)} characters, decided by {DECIDERS[row.decided_by.include]}
          </span>
          <ControlBadge tone={row.include ? 'success' : 'neutral'}>{receivedOf(row)}</ControlBadge>
        </li>
      ))}
    </ul>
  )
}
