import type { ServerRecord } from '../../turn/state'
import { isCharLimit, isEnvelope, isWireDirective } from './values'

export interface ContextValueFacts {
  readonly label: string
  readonly type?: string
  readonly description?: string
  /** How much of the value the page lets travel inline. */
  readonly pageLimit?: number | null
}

/** A value as it travels in the context of a turn. */
export function contextValueWire(key: string, value: unknown, facts: ContextValueFacts): unknown {
  if (isWireDirective(key, value)) return value
  const { max_inline_chars: ownLimit, ...own }: ServerRecord = isEnvelope(value) ? value : { content: value }
  const limit = [facts.pageLimit, ownLimit].find(isCharLimit)
  const missing = (['type', 'label', 'description'] as const).filter(
    (name) => (own[name] ?? null) === null && facts[name],
  )
  return {
    ...own,
    ...Object.fromEntries(missing.map((name) => [name, facts[name]])),
    ...(limit !== undefined && { max_inline_chars: limit }),
  }
}
