// What a person is not shown: the names that engineers and the store give things.
import { UUID_IN_TEXT } from '@quendal/kit/format'

/** A clause that holds one of these is kept from people. */
export const IDENTIFIER_PATTERNS: readonly RegExp[] = [
  /\b[A-Z]{2,4}-\d{1,3}\b/,
  // The look-behind keeps it from starting again at each part of one long code.
  /\b(?<![A-Z\d]-)[A-Z][A-Z\d]*(?:-[A-Z\d]+)+:/,
  /\b(?:custom|platform|iam|history|public|auth|campaign_watch)\.[a-z_]/,
  /\b(?:config|data|document|spec|patch)\.[a-z_]/,
  UUID_IN_TEXT,
  /\b[A-Za-z][a-z\d]*(?:_[a-z\d]+)+\b/,
  // An SQL state, such as 42P01.
  /\b(?=[A-Z]*\d)[A-Z\d]{5}\b/,
]

/** A text that holds one of these is written for engineers, all of it. */
export const ENGINEER_PATTERNS: readonly RegExp[] = [
  /@quendal\//,
  /\b(?:SQLSTATE|PostgREST|IndexedDB)\b/i,
  /<\/?[A-Z][A-Za-z\d]*\s*\/?>/,
  /\b[a-z][a-z\d]*[A-Z]/,
  /`[\w.]+`/,
  /\bbind\s+[`'"a-z]/i,
  // The database's own words.
  /\binvalid (?:input syntax|byte sequence)\b/i,
]

const matchesAny = (patterns: readonly RegExp[], text: string) => patterns.some((pattern) => pattern.test(text))

export const hasIdentifiers = (text: string): boolean => matchesAny(IDENTIFIER_PATTERNS, text)
export const isEngineerText = (text: string): boolean => matchesAny(ENGINEER_PATTERNS, text)
