import { messageOf } from '@quendal/kit/message-of'
import { parseJson } from '@quendal/kit/parse-json'
import JSON5 from 'json5'

export interface ParseOutcome {
  readonly value: unknown
  /** Whether the text had to be changed. */
  readonly repaired: boolean
}

const strict = (text: string, repaired: boolean): ParseOutcome | undefined => {
  const value = parseJson(text)
  return value === undefined ? undefined : { value, repaired }
}

/** Strings are found too, since nothing inside them may change. One that never ends reaches to the text's end. */
const STRING = String.raw`"(?:[^"\\]|\\.)*"?`
const LAST_COMMA = String.raw`,(?=\s*[}\]])`
const LAST_COMMAS = new RegExp(`${STRING}|${LAST_COMMA}`, 'gs')
const PYTHON_WORDS = new RegExp(String.raw`${STRING}|${LAST_COMMA}|\b(?:True|False|None)\b`, 'gs')
const WORDS: Readonly<Record<string, string>> = { True: 'true', False: 'false', None: 'null' }

const mended = (text: string, pattern: RegExp) =>
  text.replace(pattern, (found) => (found[0] === '"' ? found : found === ',' ? '' : (WORDS[found] ?? found)))

const ESCAPES = /\\(?:["\\/bfnrt'\n\r]|u[\da-f]{4}|)/gi

/** The relaxed readers drop a backslash that begins no escape, and `\alpha` would lose its own. */
export const withWholeBackslashes = (text: string): string =>
  text.replace(ESCAPES, (found) => (found === '\\' ? '\\\\' : found))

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
  return strict(mended(text, LAST_COMMAS), true) ?? strict(mended(text, PYTHON_WORDS), true) ?? relaxed(text)
}

/** Whether there is a mistake in the text that no way of reading forgives, other than that it ends too soon. */
export function isBroken(text: string): boolean {
  try {
    JSON5.parse(withWholeBackslashes(mended(text, PYTHON_WORDS)))
    return false
  } catch (failure) {
    return !messageOf(failure).startsWith('JSON5: invalid end of input')
  }
}
