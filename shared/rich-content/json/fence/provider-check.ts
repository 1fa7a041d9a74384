/*
 * Runs a delayed provider check for a schema and hands back its state. The schema's key text ties
 * each answer to what was asked, so an answer to an earlier schema is never shown for a new one.
 */
import { useEffect, useMemo, useState } from 'react'
import {
  askProviders,
  NO_PROVIDER_ANSWER,
  type ProviderCheckReport,
  type SchemaCheck,
  type SchemaDocument,
  schemaKeyText,
} from '../schema'

export type { ProviderCheckReport }

export interface ProviderCheck {
  readonly status: 'waiting' | 'checking' | 'done' | 'failed'
  readonly report: ProviderCheckReport | null
  readonly error: string | null
}

const CHECK_DELAY_MS = 400

const WAITING: ProviderCheck = { status: 'waiting', report: null, error: null }
const CHECKING: ProviderCheck = { status: 'checking', report: null, error: null }

/** Asks the providers a moment after the schema last changed, and not while it is still arriving. */
export function useProviderCheck(
  check: SchemaCheck | null | undefined,
  { schema }: SchemaDocument,
  isStreamActive: boolean,
): ProviderCheck {
  // The effect depends on this text and not on the schema object, so an equal schema in a new
  // object doesn't restart the delay.
  const key = useMemo(() => schemaKeyText(schema), [schema])
  const [answered, setAnswered] = useState<{ readonly key: string; readonly check: ProviderCheck }>()
  useEffect(() => {
    if (!check || isStreamActive) return
    let isCurrent = true
    // Clearing the timer can't stop a request already sent, so its late answer is dropped here.
    const settle = (next: ProviderCheck) => isCurrent && setAnswered({ key, check: next })
    const timer = setTimeout(() => {
      askProviders(key, check).then(
        ({ report }) => settle({ status: 'done', report, error: null }),
        (failure: unknown) => {
          const error = failure instanceof Error ? failure.message : `${NO_PROVIDER_ANSWER}.`
          settle({ status: 'failed', report: null, error })
        },
      )
    }, CHECK_DELAY_MS)
    return () => {
      isCurrent = false
      clearTimeout(timer)
    }
  }, [check, key, isStreamActive])
  if (isStreamActive) return WAITING
  // After a change from one schema to another the old answer is still in state, but its key no
  // longer matches, so this says checking without a reset.
  return answered?.key === key ? answered.check : CHECKING
}
