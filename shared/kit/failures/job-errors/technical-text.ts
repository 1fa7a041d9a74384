/*
 * Tells texts written for developers from sentences that can be shown to people. An internal name
 * settles the matter at once; otherwise a well-formed, clean sentence is excused, and any other
 * text is technical if it bears a technical sign.
 */
import { anyOf } from '../../texts/text-patterns'
import { maskedForScan } from './scan-text'

const LONGEST_CLEAN_SENTENCE = 400

/** How `summarizeError` appends a database error's code and hint. */
export const CODE_OR_HINT_SEGMENT = / · (?:Code|Hint):/

/**
 * Case matters here: "TypeError" is an internal name, but the plain word "Error" is not, since
 * something must stand before it.
 */
const INTERNAL_NAME = new RegExp(
  String.raw`\b${anyOf([
    /api_class|model_id|model_name|provider_id|tool_call_id|upstream/,
    /toolu_[A-Za-z\d]+|call_[A-Za-z\d]{12,}/,
    /[A-Z][A-Za-z\d]*(?:Error|Exception)/,
  ])}\b`,
)

const DOTTED_SNAKE_NAME = /\b[a-z]+_[a-z\d_]+\.[a-z_]/

/**
 * These only take away the excuse of being a clean sentence. "The role does not exist." is
 * unclean, yet it bears no technical sign and so is not technical.
 */
const UNCLEAN_SIGNS = [
  /\b(?:violates|of relation|does not exist|null value|syntax error|invalid input syntax)\b/i,
  /\b(?:SQLSTATE|PGRST\d*|permission denied|JWT|Traceback|stack trace)\b/i,
  /[{}[\]]/,
  DOTTED_SNAKE_NAME,
  /\b[a-z]+\.[a-z]+_[a-z]/,
  CODE_OR_HINT_SEGMENT,
]

const TECHNICAL_SIGNS = [
  /\b(?:violates|syntax error|invalid input syntax|null value in|duplicate key|permission denied for)\b/i,
  /\b(?:relation|column|constraint) ["']|\bfunction [\w."]+ ?\(/i,
  /\b(?:canceling statement|PGRST\d+|SQLSTATE|JWT|stack trace|Traceback)\b/i,
  /\[object Object\]|\b(?:undefined is not|Cannot read properties|TypeError|ReferenceError)\b/i,
  /\b(?:ECONN[a-z]+|ENOTFOUND|ETIMEDOUT|Failed to fetch|NetworkError|(?:status code|HTTP) \d{3})\b/i,
  DOTTED_SNAKE_NAME,
  /\b(?:web|crm|seo|platform|iam|public|auth)\.[a-z_]/,
  /\b[a-z]+(?:_[a-z\d]+){2,}\b/,
  /[{}]|^\[/,
]

/** Whether a text, its white space collapsed, was written for developers. */
export function isTechnicalText(text: string): boolean {
  const scanned = maskedForScan(text).trim()
  if (INTERNAL_NAME.test(scanned)) return true
  // "The site answered with HTTP 404." passes as a clean sentence; "the site answered with HTTP
  // 404" has no capital or full stop, so its status makes it technical.
  return !isCleanSentence(scanned) && TECHNICAL_SIGNS.some((sign) => sign.test(scanned))
}

function isCleanSentence(text: string): boolean {
  return (
    text.length <= LONGEST_CLEAN_SENTENCE &&
    /^[\p{Lu}"]/u.test(text) &&
    endsAsSentence(text) &&
    !UNCLEAN_SIGNS.some((sign) => sign.test(text))
  )
}

// Apart from the test for a capital: WebKit backs out of a `.*` under the flag `u` in quadratic time.
export function endsAsSentence(text: string): boolean {
  return /[.!?]$/.test(text)
}
