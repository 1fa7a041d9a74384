// This parser is strict where the library that repairs texts is not: it tells a broken text from one that ends too soon.
import { messageOf } from '@quendal/kit/message-of'
import { parseJson } from '@quendal/kit/parse-json'
import JSON5 from 'json5'
import { rewriteParts } from '../quoted-parts'
import { withWholeBackslashes } from './whole-backslashes'

export interface ParseOutcome {
  readonly value: unknown
  /** Whether the text had to be changed. */
  readonly repaired: boolean
}

const strict = (text: string, repaired: boolean): ParseOutcome | undefined => {
  const value = parseJson(text)
  return value === undefined ? undefined : { value, repaired }
}

const LAST_COMMAS = /,(?=\s*[}\]])/g
const WORDS: Readonly<Record<string, string>> = { True: 'true', False: 'false', None: 'null' }

const withoutLastCommas = (part: string) => part.replace(LAST_COMMAS, '')

const withoutPython = (part: string) =>
  withoutLastCommas(part.replace(/\b(?:True|False|None)\b/g, (word) => WORDS[word] ?? word))

/** Nothing inside strings may change. */
const mended = (text: string, between: (part: string) => string) => rewriteParts(text, { between })

function relaxed(text: string): ParseOutcome | undefined {
  try {
    return { value: JSON5.parse(withWholeBackslashes(text)), repaired: true }
  } catch {
    // Not even relaxed JSON.
    return undefined
  }
}

/** Reads the text as it stands, then with small mistakes mended, one after the other. */
export function parseJsonOrRepair(text: string, repair: boolean): ParseOutcome | undefined {
  const whole = strict(text, false)
  if (whole || !repair) return whole
  return strict(mended(text, withoutLastCommas), true) ?? strict(mended(text, withoutPython), true) ?? relaxed(text)
}

/** Whether there is a mistake in the text that no way of reading forgives, other than that it ends too soon. */
export function isBroken(text: string): boolean {
  try {
    JSON5.parse(withWholeBackslashes(mended(text, withoutPython)))
    return false
  } catch (failure) {
    return !messageOf(failure).startsWith('JSON5: invalid end of input')
  }
}
