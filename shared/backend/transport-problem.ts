/*
 * Sorts whatever a request failed with into one plain record that has a sentence for people.
 * `classifyTransportError` goes from the most specific kinds of failure to the least, and an error
 * of no known kind is finally judged by its message text. The message helpers keep what the
 * failure says, unless it is blank or a bare status, in which case a sentence chosen by status
 * takes its place.
 */
import { isBareHttpStatus } from '@quendal/kit/job-errors'
import { isNetError, summarizeError } from '@quendal/kit/net-errors'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { OrganizationContextError } from './request-organization'
import { BackendApiError, OrvekApiError } from './wire'

export interface TransportProblem {
  readonly type: 'validation_error' | 'http_error' | 'network_error' | 'abort_error' | 'unknown'
  /** A sentence for people. */
  readonly message: string
  readonly status?: number
  readonly code?: string
  readonly name?: string
  readonly stack?: string
  readonly serverDetail?: unknown
}

const NOT_LET_THROUGH =
  'The server would not let this request through — your session may have expired, or this account may not have access here. Sign in again, and if it repeats, ask an administrator.'

/**
 * Statuses with advice of their own. Others fall to one of the two general sentences below.
 */
const STATUS_SENTENCES = new Map([
  [401, NOT_LET_THROUGH],
  [403, NOT_LET_THROUGH],
  [
    404,
    'The server has nothing at that address. Reload the page; if it repeats, report it — a client asking for something that no longer exists is a defect, not your mistake.',
  ],
  [429, 'The server is rate-limiting this request. Wait a few seconds and try again.'],
])

const SERVER_FAILED =
  'The server failed while answering this, and sent no explanation. Try again in a moment; if it repeats, report it with the request id above.'
const NO_REASON =
  'The server refused this request and sent no reason with it — the missing reason is itself a defect worth reporting. Reload the page and try once more; if it repeats, report it with the request id above.'

/**
 * 503 gives `SERVER_FAILED`, while 418 gives `NO_REASON`, as does the 0 that stands for an unknown
 * status.
 */
const statusSentence = (status: number) => STATUS_SENTENCES.get(status) ?? (status >= 500 ? SERVER_FAILED : NO_REASON)

/** The message, unless it says nothing but a status. */
function plainMessage(message: string | undefined, status: number | null | undefined): string {
  return message && !isBareHttpStatus(message) ? message : statusSentence(status ?? 0)
}

/**
 * 400 to 499 count as validation errors; 500 and up, and also 0, count as HTTP errors.
 */
export const typeOfStatus = (status: number) => (status >= 400 && status < 500 ? 'validation_error' : 'http_error')

/** Makes one plain record of whatever a request failed with. */
export function classifyTransportError(failure: unknown): TransportProblem {
  if (failure instanceof OrganizationContextError) {
    const { message, code, name, stack } = failure
    return { type: 'validation_error', message, code, name, ...(stack !== undefined && { stack }) }
  }
  // Anything can be thrown, so the branches below may rely on `name` and `message` only after this
  // check.
  if (!(failure instanceof Error)) return { type: 'unknown', message: summarizeError(failure) }
  // Checked by name, since a cancelled fetch rejects with a `DOMException` and not with a class of
  // this client. Further down it would be taken for a network error.
  if (failure.name === 'AbortError') return { type: 'abort_error', message: 'Request was canceled.' }
  if (failure instanceof OrvekApiError) {
    const { status, serverDetail, code, name } = failure
    const message = plainMessage(failure.message, status)
    return { type: typeOfStatus(status), message, status, serverDetail, ...(code !== null && { code }), name }
  }
  if (failure instanceof BackendApiError) return problemOfBackendError(failure)
  if (isNetError(failure)) {
    const { code, message, status } = failure
    if (code === 'aborted') return { type: 'abort_error', message }
    // Failures such as being offline or a connect timeout have no HTTP response, so their own
    // message is used as it is.
    if (code !== 'http') return { type: 'network_error', message }
    return { type: typeOfStatus(status ?? 0), message: plainMessage(message, status), status: status ?? 0 }
  }
  return problemOfMessage(failure.message)
}

function problemOfBackendError({ detail, userMessage, status, code, name, details }: BackendApiError) {
  // An empty `detail` gives way to `userMessage`, and a bare status in either gives way to the
  // sentence for `status`.
  const message = plainMessage(detail || userMessage, status)
  // Null becomes undefined so that the key is left out altogether. The type below stays
  // "network_error" even when a status such as 503 is known.
  const known = withoutUndefined({ status: status ?? undefined, serverDetail: details ?? undefined })
  return { type: 'network_error', message, code, name, ...known } as const
}

function problemOfMessage(message: string): TransportProblem {
  // "HTTP 502: Bad gateway" gives 502 and "Bad gateway". The `s` flag lets the reason run over
  // several lines, and an empty reason falls back to the sentence for the status.
  const [, digits, words] = /HTTP (\d+):\s*(.*)/s.exec(message) ?? []
  if (digits !== undefined) {
    const status = Number(digits)
    return { type: typeOfStatus(status), message: plainMessage(words, status), status }
  }
  if (!isBareHttpStatus(message)) return { type: 'network_error', message }
  // A bare status such as "Status 403" has no words worth showing, so just its number is used.
  const status = Number(/\d+/.exec(message)?.[0])
  return { type: typeOfStatus(status), message: statusSentence(status), status }
}
