/*
 * Puts failures of a send into a sentence for the person and details for diagnosis. A failure
 * without an answer goes to notSentDescription or lostDescription, depending on whether the
 * message had left; both take their details from describe, which searches the chain of causes. An
 * answer that refuses the turn goes to serviceRefusalEvent, which settles a kind first and then
 * picks the sentence by kind and status.
 */
import { OrvekApiError } from '@quendal/backend/wire'
import { isBareHttpStatus } from '@quendal/kit/job-errors'
import { messageOf } from '@quendal/kit/message-of'
import { ConnectTimeoutError } from '@quendal/kit/net-errors'
import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { RUN_IN_FLIGHT, RUN_IN_FLIGHT_SENTENCE } from '../refusals'
import { readServerCode, readServerMessage, readServerUserMessage } from '../requests'
import { SIGNED_OUT_KIND } from '../run'
import type { ServerRecord } from '../turn'

/** Where a message was when it could not be made ready to send. */
export type PrepareStep = 'guest' | 'prepare'

interface Loss {
  readonly message: string
  readonly details: ServerRecord
}

/**
 * The limit also ends the walk when a chain of causes loops back on itself.
 */
const CAUSES_READ = 5

/**
 * Outermost first, with the failure itself as the first entry. A NotPrepared wrapper uses one of
 * the five places, which leaves four for what lies beneath it.
 */
function causesOf(failure: unknown): readonly unknown[] {
  const causes: unknown[] = []
  for (let cause = failure; cause !== undefined && causes.length < CAUSES_READ; cause = fieldOf(cause, 'cause')) {
    causes.push(cause)
  }
  return causes
}

/**
 * Compares by identity and counts the failure itself as one of its causes.
 */
export const hasCause = (failure: unknown, cause: unknown) => causesOf(failure).includes(cause)

/**
 * Name and message come from the failure as passed in, while the server code and the timeout facts
 * come from the first matching cause in its chain.
 */
function describe(failure: unknown): ServerRecord {
  const causes = causesOf(failure)
  const refusal = causes.find((cause) => cause instanceof OrvekApiError)
  const waited = causes.find((cause) => cause instanceof ConnectTimeoutError && cause.target?.host)
  // The search yields an unknown, so the class is tested again to reach its fields; without a
  // match both are undefined and are dropped from the result.
  const { target, timeoutMs } = waited instanceof ConnectTimeoutError ? waited : {}
  return withoutUndefined({
    cause_name: textFieldOf(failure, 'name') || typeof failure,
    cause_message: messageOf(failure),
    server_code: refusal && (readServerCode(refusal) ?? refusal.code ?? `http_${refusal.status}`),
    waited_on_host: target?.host,
    waited_on_path: target?.path,
    request_id: target?.requestId,
    timeout_ms: timeoutMs,
  })
}

function notSentSentence(step: PrepareStep, failure: unknown): string {
  if (step === 'prepare') return "Not sent: this message couldn't be made ready to send. Press Retry."
  return causesOf(failure).some((cause) => readServerCode(cause) === 'guest_challenge_failed')
    ? "Not sent: we couldn't confirm you're a person. Press Retry to check again."
    : "Not sent: your guest session couldn't be started. Press Retry."
}

/** The message never left. */
export function notSentDescription(failure: unknown, step: PrepareStep): Loss {
  return { message: notSentSentence(step, failure), details: { not_sent: true, step, ...describe(failure) } }
}

/** The message left, and never arrived. */
export function lostDescription(failure: unknown, requestId?: string | null): Loss {
  // Read through globalThis because not every runtime has a navigator. Without it onLine is
  // undefined and the details say nothing about it.
  const { onLine } = (globalThis as { navigator?: { readonly onLine?: boolean } }).navigator ?? {}
  // A request id given by the caller is spread after describe and so replaces the one found on a
  // timeout.
  return {
    message: "Couldn't reach the AI server. Your message wasn't sent — send it again.",
    details: {
      left: true,
      step: 'send',
      ...describe(failure),
      ...(requestId && { request_id: requestId }),
      ...(onLine !== undefined && { online: onLine }),
    },
  }
}

/**
 * Neither sentence offers a plain retry, since the message may already be saved and a second send
 * could duplicate it.
 */
export const UNCONFIRMED = {
  offline:
    "The connection is down, so we can't tell whether your message was saved. Check again once you're connected before sending it again.",
  unknown:
    "The server isn't answering, so we can't tell whether your message was saved. Reload in a minute to check before sending it again.",
}

function retrySentence(text: string): string {
  // Trailing full stops and spaces are cut so that the sentence doesn't end up with two: 'Model
  // busy. ' becomes 'Model busy'. A bare HTTP status tells the reader nothing and counts as no
  // text.
  const said = isBareHttpStatus(text) ? '' : text.trim().replace(/[.\s]+$/, '')
  if (said === '') return 'The server could not take this message. Press Retry to send it again.'
  return `The server could not take this message: ${said}. Press Retry to send it again.`
}

const SENTENCES = new Map([
  ['rate_limited', "You're sending too fast. Wait a moment, then press Retry."],
  [RUN_IN_FLIGHT, RUN_IN_FLIGHT_SENTENCE],
  ['unavailable', 'The assistant is not available right now. Press Retry in a minute.'],
  [
    'http_403',
    'This message was not accepted for your account. Check that you are signed in, then press Retry. Contact support if it keeps happening.',
  ],
])

function refusalSentence(kind: string, status: number, text: string): string {
  // Server errors come before the table, so a 500 of kind 'rate_limited' still gets the retry
  // sentence. Only 'unavailable' is let through to its own entry.
  if (status >= 500 && kind !== 'unavailable') return retrySentence(text)
  // A kind without an entry shows the server's text unchanged, unless the kind was merely built
  // from the status, as in 'http_418'.
  return SENTENCES.get(kind) ?? (kind.startsWith('http_') ? retrySentence(text) : text)
}

const KINDS_BY_STATUS = new Map([
  [402, 'usage_limit_reached'],
  [429, 'rate_limited'],
  [503, 'unavailable'],
])

/** What a service's refusal of the turn does to the run. */
export function serviceRefusalEvent(refusal: OrvekApiError) {
  const { status, serverDetail, message } = refusal
  // The facts may be nested under detail or lie directly in serverDetail; the nested record is
  // preferred.
  const detail = fieldOf(serverDetail, 'detail')
  const told = isRecord(detail) ? detail : isRecord(serverDetail) ? serverDetail : {}
  // Decided on the status alone, before any code is read, so every 401 leads to the signed-out
  // kind.
  if (status === 401) {
    const details = { ...told, status }
    return { type: 'error', kind: SIGNED_OUT_KIND, message: 'Signed out · Sign in to send', details } as const
  }
  // A code from the server beats the table: a bare 429 becomes 'rate_limited', a 429 with its own
  // code keeps that code, and a bare 418 becomes 'http_418'.
  const kind = readServerCode(refusal) ?? refusal.code ?? KINDS_BY_STATUS.get(status) ?? `http_${status}`
  const userMessage = readServerUserMessage(refusal)
  const developerMessage = readServerMessage(refusal) ?? message
  const text = userMessage ?? developerMessage
  // The developer's message goes into the details only if the person was shown a different one.
  const isTold = userMessage !== null && developerMessage !== userMessage
  return {
    type: 'error',
    kind,
    message: refusalSentence(kind, status, text),
    details: { ...told, status, ...(isTold && { developerMessage }) },
  } as const
}
