import { numberOr, recordOf, textOr } from '@quendal/data/stored-values'

export interface RecordsLimits {
  readonly aiFillTryMax: number
  readonly aiFillRowsMax: number
  readonly aiFillDefaultRows: number
  /** A table copy is given up after so many passes without progress. */
  readonly copyStallPasses: number
  readonly enrichmentSensitivityCeiling: string
}

function wholeOr(stored: unknown, floor: number, builtIn: number): number {
  const number = numberOr(stored, Number.NEGATIVE_INFINITY)
  return number >= floor ? Math.floor(number) : builtIn
}

/** The organization's limits. The built-in limit stands in for one that is missing or too low. */
export function limitsOf(response: unknown): RecordsLimits {
  const stored = recordOf(response)
  return {
    aiFillTryMax: wholeOr(stored.ai_fill_try_max, 0, 3),
    aiFillRowsMax: wholeOr(stored.ai_fill_rows_max, 1, 500),
    aiFillDefaultRows: wholeOr(stored.ai_fill_default_rows, 1, 25),
    copyStallPasses: wholeOr(stored.copy_stall_passes, 1, 30),
    enrichmentSensitivityCeiling: textOr(stored.enrichment_sensitivity_ceiling, '').trim().toLowerCase() || 'internal',
  }
}
