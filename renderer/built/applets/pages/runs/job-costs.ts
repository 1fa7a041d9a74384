import { isRecord } from '@quendal/kit/unknown-value'

interface CostQuestion {
  /** What the page's author has chosen; "auto" leaves it to the rules below. */
  readonly confirm: boolean | 'auto'
  readonly kind: string
  readonly payload: unknown
  readonly risk?: string
}

const isName = (value: unknown) => typeof value === 'string' && value !== ''

/** Whether a person is asked before this runs. */
export function needsConfirm({ confirm, kind, payload, risk }: CostQuestion): boolean {
  if (typeof confirm === 'boolean') return confirm
  if (risk === 'destructive' || kind !== 'run' || !isRecord(payload)) return true
  const { mandate, action, into } = payload
  if (!isName(mandate) || action !== undefined) return true
  // An answer that only shows itself changes nothing.
  if (!isRecord(into)) return false
  return isName(into.source) || isName(into.table) || (into.record !== undefined && !isRecord(into.record))
}
