/*
 * Has a schema checked through the host and turns the outcome into a state and a short verdict. A
 * state is tied to the text key of the schema and to the number of the attempt, and a change of
 * either restarts the effect. Anything settled for another key or attempt is ignored, so an old
 * answer never shows for a new schema.
 */
import { summarizeError } from '@quendal/kit/net-errors'
import { useEffect, useMemo, useState } from 'react'
import {
  askProviders,
  NO_PROVIDER_ANSWER,
  type ProviderCheckReport,
  providerVerdicts,
  SCHEMA_PROVIDERS,
  type SchemaFinding,
  type SchemaNode,
  schemaKeyText,
  wereProvidersAsked,
} from '../../schema'
import { jsonViewerHost, jsonViewerRevision } from '../../viewer/host'

export type SchemaCheckState =
  /** The host can't ask the providers. */
  | { readonly at: 'unavailable' }
  | { readonly at: 'checking' }
  | { readonly at: 'done'; readonly report: ProviderCheckReport; readonly ms: number }
  | { readonly at: 'failed'; readonly error: string }

const CHECK_DELAY_MS = 250
const CHECK_RETRY_MS = 1_500
/**
 * Attempts count from 0, so a failing check is made three times before it is reported.
 */
const LAST_ATTEMPT = 2

const checkSchemaOnce = (keyText: string) =>
  askProviders(keyText, async (schema) => {
    // Looked up at the moment of asking, as the host may have changed during the delay.
    const { checkOutputSchema } = jsonViewerHost()
    if (!checkOutputSchema) throw new Error("checkOnce needs the host's checkOutputSchema")
    return checkOutputSchema(schema)
  })

/** Has the host ask the providers whether they take the schema, and asks again when that fails. */
export function useSchemaPaneCheck(schema: SchemaNode): { readonly state: SchemaCheckState; retry(): void } {
  jsonViewerRevision.useRevision()
  const isAvailable = jsonViewerHost().checkOutputSchema !== undefined
  const key = useMemo(() => schemaKeyText(schema), [schema])
  const [tried, setTried] = useState({ key, attempt: 0 })
  // A changed schema starts again at 0 in the same render, without an effect to reset the count.
  const attempt = tried.key === key ? tried.attempt : 0
  const [settled, setSettled] = useState<{ key: string; attempt: number; state: SchemaCheckState }>()

  useEffect(() => {
    if (!isAvailable) return
    let isCurrent = true
    const settle = (state: SchemaCheckState) => isCurrent && setSettled({ key, attempt, state })
    const fail = (error: unknown) => {
      if (!isCurrent) return
      if (attempt >= LAST_ATTEMPT)
        settle({ at: 'failed', error: summarizeError(error, NO_PROVIDER_ANSWER) || NO_PROVIDER_ANSWER })
      else timer = setTimeout(() => setTried({ key, attempt: attempt + 1 }), CHECK_RETRY_MS)
    }
    // The variable is used again for the retry, so the clean-up stops whichever wait is running. A
    // schema already asked about skips the 250 ms.
    let timer = setTimeout(
      () => checkSchemaOnce(key).then((answer) => settle({ at: 'done', ...answer }), fail),
      wereProvidersAsked(key) ? 0 : CHECK_DELAY_MS,
    )
    return () => {
      // A request already under way isn't stopped here; its answer is dropped when it comes.
      isCurrent = false
      clearTimeout(timer)
    }
  }, [isAvailable, key, attempt])

  // Until this attempt settles the state reads as checking, also between retries.
  const isSettled = settled?.key === key && settled.attempt === attempt
  return {
    state: !isAvailable ? { at: 'unavailable' } : isSettled ? settled.state : { at: 'checking' },
    // A person who asks again is told at once when it fails.
    retry: () => setTried({ key, attempt: Math.max(LAST_ATTEMPT, attempt + 1) }),
  }
}

interface SchemaVerdict {
  readonly text: string
  readonly tone: 'destructive' | 'warning' | 'success' | 'muted'
}

/**
 * The first match decides: an error in the structure outranks even a running check, while warnings
 * there change nothing. A report that rejects one provider gives a text such as 'Not valid for
 * OpenAI'.
 */
export function schemaVerdict(structure: readonly SchemaFinding[], check: SchemaCheckState): SchemaVerdict {
  if (structure.some(({ severity }) => severity === 'error')) return { text: 'Not valid', tone: 'destructive' }
  if (check.at === 'checking') return { text: 'Checking', tone: 'muted' }
  if (check.at === 'failed') return { text: 'Check failed', tone: 'warning' }
  if (check.at === 'unavailable') return { text: 'Structure valid', tone: 'success' }
  const verdicts = providerVerdicts(check.report)
  const refusing = SCHEMA_PROVIDERS.filter(({ id }) => verdicts.get(id)?.verdict === 'rejected')
  if (refusing.length === 0) return { text: 'Valid for all', tone: 'success' }
  return { text: `Not valid for ${refusing.map(({ label }) => label).join(', ')}`, tone: 'destructive' }
}
