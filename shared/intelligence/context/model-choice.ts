import { isFiniteNumber } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../turn/state'

/** Another model than the agent's own, for one turn. */
export interface ModelChoice {
  readonly model: string
  readonly offeringId?: string
  /** Who serves the model, when that isn't the platform. */
  readonly servedVia?: string
  readonly maxOutputTokens?: number
}

/**
 * The overrides of a turn, with its model choice in place of theirs. A limit that was set for a model on another server
 * is dropped.
 */
export function configOverridesWire(
  overrides: ServerRecord | undefined,
  choice: ModelChoice | null | undefined,
): ServerRecord | undefined {
  if (!choice) return overrides
  const { served_via: servedBefore, max_output_tokens: ownLimit, ...kept } = overrides ?? {}
  const { model, offeringId, servedVia, maxOutputTokens } = choice
  const wasServedElsewhere = Boolean(servedBefore)

  let limit = !servedVia && wasServedElsewhere ? undefined : ownLimit
  if (servedVia && maxOutputTokens !== undefined) {
    limit = !wasServedElsewhere && isFiniteNumber(ownLimit) ? Math.min(ownLimit, maxOutputTokens) : maxOutputTokens
  }
  return {
    ...kept,
    model,
    ...(offeringId && { offering_id: offeringId }),
    ...(servedVia && { served_via: servedVia }),
    ...(limit !== undefined && { max_output_tokens: limit }),
  }
}
