import type { ChangeReceipt } from '../receipts/receipt'

/** The live news that records of one type changed. It never carries values. */
export interface ChangeNotice {
  readonly id?: string
  readonly at?: string | number
  readonly entity_type?: string
  /** `created`, `updated`, `archived`, `restored`, or another word. */
  readonly op?: string
  /** Who wrote: `tab:<id>`, `call:<digest>`, `run:<id>`, or an id that some page minted. */
  readonly op_id?: string
  /** Empty when they were too many to name. */
  readonly ids?: readonly string[]
  /** Whose channel told it: an organization's, else a person's. */
  readonly organization_id?: string
  readonly user_id?: string
}

const RUN = 'run:'

export const scopeIdOf = (notice: ChangeNotice) => notice.organization_id || notice.user_id || ''

export function operationOf(op: string | null | undefined): ChangeReceipt['operation'] {
  if (op === 'archived') return 'deleted'
  return op === 'restored' ? 'created' : op || 'updated'
}

export function receiptOfNotice(notice: ChangeNotice, recordId: string): ChangeReceipt {
  const runId = notice.op_id?.startsWith(RUN) && notice.op_id.slice(RUN.length)
  return {
    record_type: notice.entity_type ?? '',
    record_id: recordId,
    label: '',
    scope: { kind: notice.organization_id ? 'organization' : 'person', id: scopeIdOf(notice) },
    operation: operationOf(notice.op),
    actor: {},
    write_id: `notice:${notice.id || (notice.at ?? '')}:${recordId}`,
    ...(runId && { run_id: runId }),
    content: 'record',
    truncated: false,
    ...(notice.op === 'restored' && { detail: { change: 'restored' } }),
  }
}
