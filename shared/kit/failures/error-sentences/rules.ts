import { anyOf } from '../../texts/text-patterns'
import { SERVICE_UNREACHED_SENTENCE } from '../job-errors/sentences'
import { isOffline } from '../net-errors'

type SentenceCode =
  | 'OFFLINE'
  | 'TIMEOUT'
  | 'DISK_FULL'
  | 'UNAUTHORIZED'
  | 'FORBIDDEN'
  | 'NOT_FOUND'
  | 'RATE_LIMIT'
  | 'SERVER'
  | 'INVALID_ID'
  | 'TOO_LONG'

/** A row with a sentence, or one that only keeps later rows from claiming the text. */
type ErrorSentenceRule = { readonly test: RegExp; readonly when?: () => boolean } & (
  | { readonly code: SentenceCode; readonly cause: string }
  | { readonly code: string; readonly cause?: undefined }
)

/** The short words that fit a notice card. */
export const CARD_ERROR_WORDS = {
  OFFLINE: 'No connection',
  TIMEOUT: 'Took too long. Nothing was lost.',
  DISK_FULL: 'Disk is full',
  UNAUTHORIZED: 'Signed out. Sign in again.',
  FORBIDDEN: 'Not allowed for this account',
  NOT_FOUND: 'Not found. Refresh and retry.',
  RATE_LIMIT: 'Too many requests. Wait a moment.',
  SERVER: 'Server problem. Try again soon.',
  INVALID_ID: 'Not a valid id',
  TOO_LONG: 'The text is too long',
  PAID_PLAN: 'Needs a paid plan. See Plans.',
  USAGE_LIMIT: 'AI usage limit reached',
  FALLBACK: 'Something went wrong',
} as const

/** Each engine has its own words for it. "Load failed" is WebKit's; "Upload failed" is somebody's sentence. */
const FETCH_FAILED = new RegExp(
  anyOf([
    /failed to fetch|\bload failed\b|networkerror when attempting to fetch|importing a module script failed/,
    // Node's
    /\b(?:fetch failed|socket hang up|ECONNRESET)\b/,
  ]),
  'i',
)

const NO_INTERNET = anyOf([
  FETCH_FAILED,
  /\b(?:ENOTFOUND|EAI_AGAIN|ENETUNREACH|no internet)\b|getaddrinfo|network (?:is )?unreachable/,
  /\b(?:you're|you are|we're|we are|the internet(?: is)?) offline\b/,
  /\b(?:this|your) (?:device|computer|browser|network|connection)(?: is)? offline\b/,
  /(?:could ?n[o']t|cannot|can't) be reached/,
])

const ERROR_SENTENCE_RULES: readonly ErrorSentenceRule[] = [
  { code: 'INVALID_ID', test: /invalid input syntax for type uuid/i, cause: 'That is not a valid id.' },
  { code: 'TOO_LONG', test: /value too long for type/i, cause: 'The text is too long. Shorten it and try again.' },
  { code: 'ENOENT', test: /\bENOENT\b|command not found|no such file or directory/i },
  {
    code: 'EACCES',
    test: /\b(?:EACCES|EPERM)\b|permission denied|operation not permitted|not authori[sz]ed by the user/i,
  },
  // The look-ahead settles on a line's first "port", so that the rest of the line is read only once.
  { code: 'EADDRINUSE', test: /\bEADDRINUSE\b|address already in use|^(?=(.*?port ))\1.* in use/im },
  { code: 'ECONNREFUSED', test: /\bECONNREFUSED\b|connection refused/i },
  {
    code: 'OFFLINE',
    test: FETCH_FAILED,
    when: () => !isOffline(),
    cause: "We couldn't reach the server. Try again in a moment.",
  },
  {
    code: 'OFFLINE',
    test: new RegExp(NO_INTERNET, 'i'),
    cause: "Can't reach the internet. Check the connection and try again.",
  },
  {
    code: 'TIMEOUT',
    test: /timed? ?out|deadline exceeded|did not answer within/i,
    cause: 'It took too long to answer. Try again in a moment.',
  },
  {
    code: 'DISK_FULL',
    test: /\b(?:ENOSPC|EDQUOT)\b|no space left/i,
    cause: 'The disk is full. Free some space and try again.',
  },
  { code: 'ENOMEM', test: /\bENOMEM\b|out of memory|cannot allocate memory/i },
  {
    code: 'UNAUTHORIZED',
    test: /\b401\b|unauthori[sz]ed|invalid (?:api )?key|not signed in|jwt expired|session expired/i,
    cause: "You're signed out, or the key was refused. Sign in again.",
  },
  { code: 'FORBIDDEN', test: /\b403\b|forbidden/i, cause: "This account isn't allowed to do that." },
  { code: 'NOT_FOUND', test: /\b404\b|not found/i, cause: "It isn't there any more. Refresh and try again." },
  {
    code: 'RATE_LIMIT',
    test: /\b429\b|rate.?limit|too many requests/i,
    cause: 'Too many requests just now. Wait a moment and try again.',
  },
  {
    code: 'SERVER',
    test: /\b5\d\d\b|internal server error|bad gateway|service unavailable|expected pattern|in the schema cache/i,
    cause: 'The server had a problem. Try again in a moment.',
  },
  { code: 'EXITED', test: /exited with code|process exited|crashed|SIG(?:KILL|SEGV|TERM)/i },
]

/** The first row that claims the text. */
export function resolveErrorCause(text: string): ErrorSentenceRule | undefined {
  // That a job could not reach a service says nothing about this computer's connection.
  const said = text.replaceAll(SERVICE_UNREACHED_SENTENCE, '')
  // The numbers in a page's styles say nothing about the failure.
  const judged = /^\s*</.test(said) ? (/<title>([^<]*)/i.exec(said)?.[1] ?? '') : said
  return ERROR_SENTENCE_RULES.find(({ test, when }) => test.test(judged) && (when?.() ?? true))
}

export function isOfflineText(text: string): boolean {
  return /networkerror|network request failed|\bload failed/i.test(text) || resolveErrorCause(text)?.code === 'OFFLINE'
}
