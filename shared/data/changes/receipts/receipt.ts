import { fieldOf, isRecord, jsonOf, textFieldOf } from '@quendal/kit/unknown-value'

const OPERATIONS = ['created', 'updated', 'deleted'] as const
const SCOPE_KINDS = ['person', 'organization', 'scope', 'scope_type'] as const

export interface ReceiptScope {
  readonly kind: (typeof SCOPE_KINDS)[number]
  readonly id: string
}

export interface ChangedField {
  readonly key: string
  readonly label: string
}

/** What one write has done to one record. */
export interface ChangeReceipt {
  readonly record_type: string
  readonly record_id: string
  /** The record's name; empty when the writer gives none. */
  readonly label?: string
  readonly scope: ReceiptScope
  /** A receipt that was made from a notice may have any other word of the service here. */
  readonly operation: (typeof OPERATIONS)[number] | (string & {})
  /** `call_id` is the agent's tool call that wrote. */
  readonly actor?: { readonly call_id?: string }
  readonly write_id: string
  /** The step of the write that touched this record; 1 when absent. */
  readonly write_seq?: number
  readonly run_id?: string
  readonly conversation_id?: string
  readonly content?: string
  readonly truncated?: boolean
  readonly detail?: {
    readonly fields?: readonly (string | Partial<ChangedField>)[]
    /** `restored` on a `created` receipt that brought an archived record back. */
    readonly change?: string
  }
  /** Removed for good, not archived. */
  readonly gone?: boolean
  readonly after?: unknown
}

/** How the write id of a notice with neither id nor time begins. Such ids do not tell one write from the next. */
export const UNNAMED_NOTICE_WRITE = 'notice::'

const notOneOf = (name: string, value: unknown, words: readonly unknown[]) =>
  words.includes(value) ? null : `${name} ${jsonOf(value)} is not one of ${words.join(', ')}`

/** The first thing that is wrong with a receipt; null for a valid one. */
export function receiptProblem(value: unknown): string | null {
  if (!isRecord(value)) return 'it is not an object'
  const missing = ['record_type', 'record_id', 'write_id'].find((name) => !textFieldOf(value, name))
  if (missing) return `${missing} is missing`
  return notOneOf('operation', value.operation, OPERATIONS) ?? scopeProblem(value.scope)
}

function scopeProblem(scope: unknown): string | null {
  if (!isRecord(scope)) return 'scope is missing'
  return notOneOf('scope.kind', scope.kind, SCOPE_KINDS) ?? (textFieldOf(scope, 'id') ? null : 'scope.id is missing')
}

export const asChangeReceipt = (value: unknown) => (receiptProblem(value) === null ? (value as ChangeReceipt) : null)

/** The fields that the write changed. Entries that name none are left out. */
export function receiptFields({ detail }: Pick<ChangeReceipt, 'detail'>): ChangedField[] {
  const entries = fieldOf(detail, 'fields')
  return (Array.isArray(entries) ? entries : []).flatMap((entry: unknown) => {
    const key = typeof entry === 'string' ? entry : textFieldOf(entry, 'key')
    return key ? { key, label: textFieldOf(entry, 'label') || key } : []
  })
}
