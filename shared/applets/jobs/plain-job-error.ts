// What people read when a job has failed. The service's own words are for engineers, and go into the diagnostic.
import { type AppletError, CUT_OFF } from '../contract'

export const JOB_ERROR_SENTENCES = {
  job_unavailable: "This Applet's AI job isn't available right now.",
  job_misconfigured: "This Applet's AI job isn't set up correctly, so it can't run. Its owner has been told.",
  sign_in_required: 'Sign in to use this.',
  no_access: "You don't have access to this Applet's data.",
  unreachable: "Couldn't reach Quendal. Try again in a moment.",
  run_failed: "This didn't finish. Try again in a moment.",
} as const

export type JobErrorKind = keyof typeof JOB_ERROR_SENTENCES

const SENTENCES: readonly string[] = Object.values(JOB_ERROR_SENTENCES)

/** Their messages are written for people already. */
const PLAIN_CODES = [
  'job_not_found',
  'job_inputs_mismatch',
  'organization_required',
  'sign_in_required',
  'refused_by_rule',
  'stale_write',
  'no_run',
  'already_exists',
  'job_unavailable',
  'job_misconfigured',
  'no_access',
  // By its code, what there is of the answer is known to be wanted.
  CUT_OFF,
  // For whoever wrote the applet.
  'into_target_invalid',
]

/** Refusals of what somebody entered. The store words most of them for people, and the rest for engineers. */
const ENTRY_CODES = ['invalid_argument', 'missing_reference', 'refused_by_rule']
const STORE_JARGON = [
  /\b(?:violates|of relation|does not exist|null value|syntax error|invalid input syntax)\b/i,
  /\b(?:SQLSTATE|PGRST\d+|permission denied|row-level security|stack|traceback)\b/i,
  /[{}[\]]|\b\w+\.[a-z\d]+_\w/i,
]

const LONGEST_PLAIN_MESSAGE = 200
const JARGON = [
  /common-docs|\.md\b|\(\)|traceback|exception|\bError\b/,
  /\b[a-z]+_[a-z_]/,
  /\b[a-z]+\.[a-z_*]/,
  /[[\]{}<>]|\bHTTP\b|\b(?:SQL|PGRST)|\b(?:schema|null|undefined)\b/,
]

const UNAVAILABLE = /not found in mandate\.|mandate '[^']*': not found|mandate_not_found|no such mandate/i
const MISCONFIGURED =
  /provider boundary|tools were not resolved|\btool ids?\b|registry_loaded|registry_count|no_viable_executor|tool_resolution/i
const NO_ACCESS =
  /permission denied|row-level security|not authori[sz]ed|unauthori[sz]ed|\bJWT\b|access to this table|42501/i
const SIGNED_OUT = /\b401\b|sign in|not signed in|anonymous|anon\b/i
const UNREACHABLE =
  /failed to fetch|network ?error|timed ?out|time ?out|unreachable|upstream request failed|\b50[234]\b/i

const matchesAny = (patterns: readonly RegExp[], text: string) => patterns.some((pattern) => pattern.test(text))

const hasJargon = (message: string) => matchesAny(JARGON, message)

/** Whether a message may stand as it is. */
export const isPlainJobMessage = (message: string) => message.length <= LONGEST_PLAIN_MESSAGE && !hasJargon(message)

/** Whether a sentence names a mandate and then says that it is gone. */
function saysMandateIsGone(text: string): boolean {
  return text.split('.').some((sentence) => {
    const at = sentence.search(/mandate/i)
    return at !== -1 && /\b(?:not found|retired)\b/i.test(sentence.slice(at))
  })
}

/** What has gone wrong, as people need to tell it apart; nothing for an error whose words are plain. */
export function jobErrorKindOf({ code, message, diagnostic = '' }: AppletError): JobErrorKind | undefined {
  if (ENTRY_CODES.includes(code) && !matchesAny(STORE_JARGON, message)) return undefined
  const all = [code, message, diagnostic].filter(Boolean).join(' ')
  if (UNAVAILABLE.test(all) || saysMandateIsGone(all)) return 'job_unavailable'
  if (MISCONFIGURED.test(all)) return 'job_misconfigured'
  if (code === 'door' || NO_ACCESS.test(all)) {
    return SIGNED_OUT.test(`${diagnostic} ${message}`) ? 'sign_in_required' : 'no_access'
  }
  if (code === 'unreachable' || code === 'timed_out') return hasJargon(message) ? 'unreachable' : undefined
  if (code === 'network_error' || UNREACHABLE.test(all)) return 'unreachable'
  return isPlainJobMessage(message) ? undefined : 'run_failed'
}

/** The error with words for people. One that has them stays as it is. */
export function plainJobError(error: AppletError): AppletError {
  if (PLAIN_CODES.includes(error.code) || SENTENCES.includes(error.message)) return error
  const kind = jobErrorKindOf(error)
  if (!kind) return error
  const { code, message, retryable, diagnostic } = error
  return {
    code: ['door', 'unreachable', 'timed_out'].includes(code) ? code : kind,
    message: JOB_ERROR_SENTENCES[kind],
    retryable: kind === 'unreachable' || kind === 'run_failed' || retryable,
    diagnostic: `${code}: ${message}${diagnostic ? ` · ${diagnostic}` : ''}`,
  }
}
