import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import type { ProviderFinding } from './findings'

/** What a host answers when it has asked the providers of models whether they take a schema. */
export interface ProviderCheckReport {
  readonly findings: readonly ProviderFinding[]
  /** The schema as it is sent to them. */
  readonly portable_schema?: unknown
}

interface ProviderAnswer {
  readonly report: ProviderCheckReport
  readonly ms: number
}

export type SchemaCheck = (schema: Readonly<Record<string, unknown>>) => Promise<unknown>

export const NO_PROVIDER_ANSWER = 'The check did not answer'

const answers = new Map<string, Promise<ProviderAnswer>>()

/** Whether there is an answer for a schema's text, or one is on its way. */
export const wereProvidersAsked = (keyText: string): boolean => answers.has(keyText)

/** A schema is asked about once, for as long as the page lives; after a failure, whoever asks next tries again. */
export function askProviders(keyText: string, check: SchemaCheck): Promise<ProviderAnswer> {
  const known = answers.get(keyText)
  if (known) return known
  const start = performance.now()
  const answer = Promise.try(() => check(JSON.parse(keyText))).then((given) => ({
    report: reportOf(given),
    ms: Math.round(performance.now() - start),
  }))
  answers.set(keyText, answer)
  answer.catch(() => answers.delete(keyText))
  return answer
}

function reportOf(given: unknown): ProviderCheckReport {
  const findings = fieldOf(given, 'findings')
  if (!Array.isArray(findings)) throw new Error(NO_PROVIDER_ANSWER)
  return {
    findings: findings.filter(isRecord) as unknown as ProviderFinding[],
    portable_schema: fieldOf(given, 'portable_schema'),
  }
}
