/*
 * Holds the sentences that people read in place of technical texts, and picks one for a given
 * text. Patterns are tried from top to bottom and the first match wins, the friendly rows before
 * the job rows, so the order of rows is part of the behaviour. Only a text that no row matches is
 * searched for an error code, and one without a known code gets the fallback sentence.
 */
import { ownValue } from '../../values/own-value'

export const PLAN_SENTENCE = 'This needs a paid plan. Upgrade on the Plans page.'
export const LIMIT_SENTENCE = "You've reached your AI usage limit for now. See the Plans page for more."
export const FALLBACK_JOB_SENTENCE = 'Something went wrong. Our team has the details.'
export const SERVICE_UNREACHED_SENTENCE = 'A service it needed could not be reached.'

const SESSION_EXPIRED = 'Your session expired. Sign in again.'
const NO_PERMISSION = "You don't have permission to do that."
const WRONG_FORMAT = "One of the values isn't in the right format."
const TOOK_TOO_LONG = 'That took too long and was stopped. Try again.'
const ITEM_GONE = 'That item is no longer available.'

type SentenceRow = readonly [words: RegExp, sentence: string]

// Short codes count only as whole words: "URLs" holds "rls", and row 14290 holds "429".
const FRIENDLY_ROWS: readonly SentenceRow[] = [
  [/jwt|session (?:has )?expired|PGRST30[13]/i, SESSION_EXPIRED],
  [
    /Failed to fetch|NetworkError|ECONNREFUSED|ENOTFOUND|ETIMEDOUT|ERR_NETWORK/i,
    "We couldn't reach the server. Check your connection and try again.",
  ],
  [/permission denied for|\b42501\b/i, NO_PERMISSION],
  [/invalid input syntax/i, WRONG_FORMAT],
  [/canceling statement due to statement timeout|\b57014\b/i, TOOK_TOO_LONG],
  [/(?:status code|HTTP) 5\d\d/i, 'The server had a problem. Try again in a moment.'],
  [/(?:status code|HTTP) 404/i, ITEM_GONE],
]

/**
 * Looser wordings than the friendly rows, which get the first try: "permission denied for table
 * notes" stops there, while a bare "permission denied" comes down to this list. Within it, the
 * lock row stands above the timeout row, so a text that speaks of both is put down to the lock.
 */
const JOB_ROWS: readonly SentenceRow[] = [
  [/duplicate key value|unique constraint/i, 'It tried to save a record that already existed.'],
  [/violates foreign key constraint/i, 'It referred to something that no longer exists.'],
  [/violates (?:not-null|check) constraint/i, 'A required value was missing or out of range.'],
  [
    /lockcontentionerror|lock_not_available|could not obtain lock|lock timeout|deadlock detected|\b(?:55P03|40P01)\b/i,
    'Another job was using the same records, so it was stopped.',
  ],
  [/statement timeout|timeouterror|timed out/i, 'It took too long and was stopped.'],
  [/name or service not known|connection refused|unreachable/i, SERVICE_UNREACHED_SENTENCE],
  [
    /permission denied|not authorized|insufficient privilege|\brls\b/i,
    'It was not allowed to read or write something it needed.',
  ],
  [/rate limit|too many requests|\b429\b/i, 'The provider was rate-limiting us.'],
]

const CODE_SENTENCES: Readonly<Record<string, string>> = {
  '42501': NO_PERMISSION,
  '23505': 'Something with the same name already exists.',
  '23503': 'This is still linked to something else.',
  '23502': 'A required value is missing.',
  '23514': "That change isn't allowed here.",
  '57014': TOOK_TOO_LONG,
  '22P02': WRONG_FORMAT,
  P0002: ITEM_GONE,
  PGRST116: ITEM_GONE,
  PGRST301: SESSION_EXPIRED,
  PGRST303: SESSION_EXPIRED,
}

/** The sentence for a technical text: by its words, else by its code. */
export function sentenceFor(text: string): string {
  const row = [...FRIENDLY_ROWS, ...JOB_ROWS].find(([words]) => words.test(text))
  // "Denied · Code: 23505" matches no row, so its code picks "Something with the same name already
  // exists."; had it held "duplicate key value", the job row would have answered first.
  return row?.[1] ?? ownValue(CODE_SENTENCES, codeOf(text)) ?? FALLBACK_JOB_SENTENCE
}

/**
 * Reads the form that `summarizeError` writes, a "Code:" at the start or after a "·", so the two
 * must change together. A bare PGRST code counts only at the very start of the text.
 */
function codeOf(text: string): string {
  return /(?:^|· *)Code: *([A-Z\d]{5,8})/.exec(text)?.[1] ?? /^PGRST\d{3}/.exec(text)?.[0] ?? ''
}
