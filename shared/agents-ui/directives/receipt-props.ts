import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'

/** What the agent service reports after it carried out a directive. */
export interface DirectiveReceiptProps {
  readonly directive: string
  readonly outcome: string
  readonly message: string
  readonly resourceKind?: string
  readonly resourceIds?: readonly string[]
  readonly thread?: unknown
  readonly detail?: unknown
  readonly changeReceipts?: unknown
}

const RECEIPT_DIRECTIVE_PATTERN = /^directive_v\d+_(action_)?(create|update|delete)_(.+)$/

const isText = (value: unknown): value is string => typeof value === 'string'

export function directiveReceiptPropsOf(receipt: unknown): DirectiveReceiptProps {
  const raw = isRecord(receipt) ? receipt : {}
  const { resource_kind: kind, resource_ids: ids, thread, detail, change_receipts: changeReceipts } = raw
  return {
    directive: stringOrEmpty(raw.directive),
    outcome: isText(raw.outcome) ? raw.outcome : 'applied',
    message: stringOrEmpty(raw.message),
    ...(isText(kind) && { resourceKind: kind }),
    ...(Array.isArray(ids) && { resourceIds: ids.filter(isText) }),
    ...(thread != null && { thread }),
    ...(detail != null && { detail }),
    ...(changeReceipts != null && { changeReceipts }),
  }
}

/** "create", "update" or "delete"; null for a directive that does something else. */
export const directiveOperation = (directive: string): string | null =>
  RECEIPT_DIRECTIVE_PATTERN.exec(directive)?.[2] ?? null

export const isActionDirective = (directive: string): boolean =>
  RECEIPT_DIRECTIVE_PATTERN.exec(directive)?.[1] !== undefined

/** Whether the receipt shows the records that it touched, and not only its sentence. */
export function showsRecordCard(receipt: DirectiveReceiptProps, includeActions = true): boolean {
  const { directive, outcome, resourceKind, resourceIds = [] } = receipt
  if (!includeActions && isActionDirective(directive)) return false
  return outcome === 'applied' && !!resourceKind && resourceIds.length > 0 && directiveOperation(directive) !== null
}
