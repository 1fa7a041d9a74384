import { fieldOf } from '../../values/unknown-value'
import { NetworkError, OfflineError } from './classes'
import { isOffline } from './offline'

const UNREACHED_CODES = new Set<unknown>([
  'ECONNRESET',
  'ECONNREFUSED',
  'ECONNABORTED',
  'ETIMEDOUT',
  'ENOTFOUND',
  'EAI_AGAIN',
  'EPIPE',
  'ENETUNREACH',
  'EHOSTUNREACH',
  'UND_ERR_SOCKET',
  'UND_ERR_CONNECT_TIMEOUT',
])

const UNREACHED_NAMES = new Set<unknown>(['NetworkError', 'OfflineError', 'AuthRetryableFetchError'])

/** How the engines word a fetch that reached nobody. */
const FETCH_FAILURES = [
  'failed to fetch',
  'load failed',
  'network request failed',
  'fetch failed',
  'network error',
  'networkerror when attempting to fetch resource',
  'the network connection was lost',
  'the internet connection appears to be offline',
  'a server with the specified hostname could not be found',
  'the request timed out',
]

/** Only a remark or an address may follow: "Failed to fetch user" is about something else. */
const FETCH_FAILURE_ENDING = /^(?:\.?(?:\s*\([^)]*\))?\.?|\s*(?::|for|-|to)\s*https?:\/\/\S+)$/

const PROXY_FAILURE = 'upstream connect error or disconnect/reset before headers'

/** Whether a thrown value of any kind means that the network was not reached. */
export function isNetworkFailure(value: unknown): boolean {
  if (value instanceof NetworkError || value instanceof OfflineError || isOffline()) return true
  // What a failed fetch throws; it has no surer mark.
  if (value instanceof TypeError) return true
  const code = fieldOf(value, 'code')
  if (UNREACHED_CODES.has(code)) return true
  // Any other code, or a status, was given by someone who answered.
  if (code || fieldOf(value, 'status')) return false
  if (UNREACHED_NAMES.has(fieldOf(value, 'name'))) return true
  const message = fieldOf(value, 'message')
  return typeof message === 'string' && (isFetchFailureSentence(message) || message.includes(PROXY_FAILURE))
}

function isFetchFailureSentence(message: string): boolean {
  const sentence = message
    .trim()
    .toLowerCase()
    .replace(/^(?:type)?error:\s*/, '')
  const failure = FETCH_FAILURES.find((words) => sentence.startsWith(words))
  return failure !== undefined && FETCH_FAILURE_ENDING.test(sentence.slice(failure.length))
}
