// What goes wrong on the way to the agent service, in the words that applets get.
import { type AppletError, type AppletRefusal, appletRefusal } from '@quendal/applets/contract'
import { classifyTransportError } from '@quendal/backend'
import { fieldOf, isFiniteNumber, textFieldOf } from '@quendal/kit/unknown-value'

const mayPass = (status: unknown) => isFiniteNumber(status) && (status === 429 || status >= 500)

const joined = (status: unknown, words: string) =>
  [isFiniteNumber(status) ? `HTTP ${status}` : '', words].filter(Boolean).join(': ')

const withDiagnostic = (error: Omit<AppletError, 'diagnostic'>, diagnostic: string): AppletError =>
  diagnostic ? { ...error, diagnostic } : error

/** The engine refused to start, answer or continue a run. */
function refusalOfEngine(failure: unknown, code: string): AppletError {
  const details = fieldOf(failure, 'details')
  const status = fieldOf(details, 'status')
  const retryable = ['rate_limited', 'unavailable'].includes(code) || mayPass(status)
  const error = { code, message: textFieldOf(failure, 'message'), retryable }
  return withDiagnostic(error, joined(status, textFieldOf(details, 'developerMessage')))
}

export function runRefusalOf(failure: unknown): AppletError {
  const kind = textFieldOf(failure, 'kind')
  if (fieldOf(failure, 'name') === 'RunRefused' && kind) return refusalOfEngine(failure, kind)
  const { type, message, status, code = type } = classifyTransportError(failure)
  const retryable = status === undefined ? type === 'network_error' : mayPass(status)
  return withDiagnostic({ code, message, retryable }, joined(status, ''))
}

export const jobRefusal = (failure: unknown): AppletRefusal => ({ ok: false, error: runRefusalOf(failure) })

const VALID_KEY = /^(?!\.+$)[^\s\p{Cc}]{1,200}$/u

/** Why there can be no job of this key; nothing when there may be. */
export const keyRefusal = (key: unknown): AppletRefusal | undefined =>
  typeof key === 'string' && VALID_KEY.test(key)
    ? undefined
    : appletRefusal('job_not_found', `This Applet has no job named "${String(key)}".`)
