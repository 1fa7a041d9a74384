import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { useEffect, useMemo, useState } from 'react'
import { type ProviderFinding, type SchemaDocument, schemaKeyText } from '../schema'

/** What a host answers when it has asked the providers of models whether they take a schema. */
export interface ProviderCheckReport {
  readonly findings: readonly ProviderFinding[]
  /** The schema as it is sent to them. */
  readonly portable_schema?: unknown
}

export type SchemaCheck = (schema: Readonly<Record<string, unknown>>) => Promise<unknown>

export interface ProviderCheck {
  readonly status: 'waiting' | 'checking' | 'done' | 'failed'
  readonly report: ProviderCheckReport | null
  readonly error: string | null
}

const CHECK_DELAY_MS = 400

const WAITING: ProviderCheck = { status: 'waiting', report: null, error: null }
const CHECKING: ProviderCheck = { status: 'checking', report: null, error: null }

function reportOf(answer: unknown): ProviderCheckReport {
  if (isRecord(answer) && Array.isArray(answer.findings)) return answer as unknown as ProviderCheckReport
  throw new Error('The check did not answer.')
}

/** Asks the providers a moment after the schema last changed, and not while it is still arriving. */
export function useProviderCheck(
  check: SchemaCheck | null | undefined,
  { schema }: SchemaDocument,
  isStreamActive: boolean,
): ProviderCheck {
  const key = useMemo(() => schemaKeyText(schema), [schema])
  const [answered, setAnswered] = useState<{ readonly key: string; readonly check: ProviderCheck }>()
  useEffect(() => {
    if (!check || isStreamActive) return
    let isCurrent = true
    const settle = (next: ProviderCheck) => isCurrent && setAnswered({ key, check: next })
    const timer = setTimeout(() => {
      Promise.try(() => check(parseJson(key) as Readonly<Record<string, unknown>>))
        .then((answer) => settle({ status: 'done', report: reportOf(answer), error: null }))
        .catch((failure: unknown) => {
          const error = failure instanceof Error ? failure.message : 'The check did not answer.'
          settle({ status: 'failed', report: null, error })
        })
    }, CHECK_DELAY_MS)
    return () => {
      isCurrent = false
      clearTimeout(timer)
    }
  }, [check, key, isStreamActive])
  if (isStreamActive) return WAITING
  return answered?.key === key ? answered.check : CHECKING
}
