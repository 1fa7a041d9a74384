import { anyOf, wordList } from '../../texts/text-patterns'

const CODE_NAME = anyOf([/[a-z][A-Za-z\d]*(?:[._]_*[A-Za-z\d]+)+/, /[a-z]+(?:[A-Z][a-z\d]*)+/])
const TABLE_OPERATION =
  /(?:insert|update|upsert|delete|remove|archive|restore|purge|call|read|list|count) [a-z_]\w*\.[a-z_]\w*/

const REFUSED = '(?: refused(?: a signed-out visitor)?)?'

const RAW_PREFIX = new RegExp(String.raw`^\s*(?:\[[\w./-]+\]|${anyOf([CODE_NAME, TABLE_OPERATION])}${REFUSED}:\s)`)
const EMBEDDED_CODE_PREFIX = new RegExp(String.raw`[.!?]\s+${CODE_NAME}:\s`)
const MOST_PREFIXES_CUT = 3

/** How Node begins or ends what it says of files and connections. */
const NODE_CODES = wordList(`
  EACCES EADDRINUSE EADDRNOTAVAIL EAGAIN EAI_AGAIN EBADF EBUSY ECANCELED ECONNABORTED ECONNREFUSED ECONNRESET EDQUOT
  EEXIST EFBIG EHOSTUNREACH EINVAL EIO EISDIR ELOOP EMFILE ENAMETOOLONG ENETDOWN ENETUNREACH ENOENT ENOMEM ENOSPC
  ENOTDIR ENOTEMPTY ENOTFOUND EPERM EPIPE EROFS ETIMEDOUT EXDEV`)

const RAW_WORDING = [
  // The run time
  /\b(?:Type|Reference|Syntax|Range|Internal|Eval|URI)Error\b/i,
  /^\s*[a-z][a-z\d]*(?:Error|Exception):\s/i,
  /undefined is not|cannot read propert(?:y|ies)|is not a function|unexpected token/i,
  // WebKit's words for an answer that is no JSON, and those of others
  /string did not match the expected pattern|(?:not valid|unexpected end of) JSON|JSON parse error/i,
  // An answer as it came
  /^\s*(?:<(?:!doctype|html|head|body)\b|\{\s*")/i,
  /\bstatus code \d{3}\b|\bnon-2xx status\b|^\s*HTTP(?: error)?:? \d{3}\b/i,
  // What gateways say for a server that they cannot reach, alone or with its number
  /\bupstream (?:connect error|request timeout|prematurely closed)|before headers\b|\bno healthy upstream\b/i,
  /^\s*(?:5\d\d )?(?:bad gateway|gateway time-?out|internal server error|service (?:temporarily )?unavailable)\.?\s*$/i,
  // A request that was given up
  /\baborted without reason\b|^\s*(?:fetch is aborted|(?:the|this) operation was aborted|the user aborted a request)\b/i,
  // A stack frame, a source position, a path, an address
  /\bat\s+[\w$.<>]+\s*\([^()]*:\d/i,
  /\.(?:[cm]?[jt]sx?|py):\d/i,
  /(?:^|[\s('"`‘“=:])\/[^\s/]+\/[^\s/]/,
  /\b[a-z]:\\[^\s\\]/i,
  /(?:https?|file):\/\/\S/i,
  new RegExp(String.raw`\b${anyOf(NODE_CODES)}\b`),
  // The database
  /invalid input syntax for type|new row for relation|duplicate key value violates/i,
  /violates (?:(?:check|foreign key|unique|not-null|exclusion) constraint|row-level security policy)/i,
  /permission denied for (?:table|function|schema|relation|sequence|view|column|database)/i,
  /(?:function|column|relation|schema|type|operator) [\w."]+(?: ?\([^()]*\))? does not exist/i,
  /value too long for type|numeric field overflow|out of range for type|in the schema cache|single JSON object/i,
  /\bdeadlock detected\b|could not serialize access|could not obtain lock on|current transaction is aborted/i,
  /canceling statement due to|terminating connection due to|closed the connection unexpectedly/i,
  /the database system is (?:starting|shutting|in recovery|not)|connection slots are reserved|too many clients already/i,
  /null value in column|syntax error at or near|in a read-only transaction|(?:relation|column) "[^"]*" already exists/i,
  /\bPGRST\d{3}\b/,
  // A lone code
  /^\s*(?:(?=[A-Z]*\d)[A-Z\d]{5,}|[A-Z][A-Z\d]*(?:_[A-Z\d]+)+)\s*$/,
  /\bjwt (?:expired|malformed|issued at)|invalid jwt|JWSError/i,
  // Our own plumbing
  /session custody/i,
]

const RAW_STATE_CODE = /\((?:(?=[A-Z]{0,4}\d)[A-Z\d]{5}|PGRST\d{3})\)\s*$/

const REQUEST_LINES = /\b(?:GET|POST|PUT|PATCH|DELETE|HEAD|OPTIONS) \/[^\s?#]*[^\s?#.,;:)!](?:\?\S*[^\s.,;:)!])?/g
const STATUS_NUMBER = /\b[1-5]\d\d\b/

/** Whether a text still reads as code. */
export function isRawErrorText(text: string): boolean {
  return RAW_PREFIX.test(text) || hasRawWording(text) || RAW_STATE_CODE.test(text)
}

export function hasRawWording(text: string): boolean {
  return RAW_WORDING.some((wording) => wording.test(text))
}

/** Whether a sentence is followed by something like "files.upload: …". */
export function hasEmbeddedCodePrefix(text: string): boolean {
  return EMBEDDED_CODE_PREFIX.test(text)
}

/** A trimmed text without the tags and code names in front of it. */
export function withoutRawPrefixes(text: string): string {
  let rest = text
  for (let cut = 0; cut < MOST_PREFIXES_CUT; cut++) rest = rest.replace(RAW_PREFIX, '').trim()
  return rest
}

/** "POST /a/b failed" as "this request failed", where that alone makes the text fit for people. */
export function withRequestsInWords(text: string): string {
  const reworded = text.replace(REQUEST_LINES, 'this request')
  return STATUS_NUMBER.test(reworded) || hasRawWording(reworded) ? text : reworded
}
