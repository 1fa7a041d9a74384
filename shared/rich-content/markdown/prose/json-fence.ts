import { parseJson } from '@quendal/kit/parse-json'

const JSON_LANGUAGES = new Set(['json', 'jsonc', 'json5'])

const STRINGS = /"(?:[^"\\\r\n]|\\.)*"/g
/** What is left of JSON without the contents of its strings. Models write dots for what they leave out. */
const TOKENS = /\s+|""|[{}[\]:,]|-?\d+(?:\.\d+)?(?:[eE][+-]?\d+)?|true|false|null|\.\.\.|…/g
const OBJECT_START = /^\{\s*"[^"\r\n]*"\s*:/
const ARRAY_START = /^\[\s*(?:[[{"]|-?\d)/

/** Whether one pair of brackets holds the whole text. Which kind of bracket closes a level plays no part. */
function isBalancedJsonText(input: string): boolean {
  const text = input.trim()
  const ends = text.charAt(0) + text.slice(1).slice(-1)
  if (ends !== '{}' && ends !== '[]') return false
  let depth = 0
  let isInString = false
  for (let at = 0; at < text.length; at++) {
    const sign = text.charAt(at)
    if (isInString) {
      if (sign === '\\') at++
      else if (sign === '"') isInString = false
    } else if (sign === '"') isInString = true
    else if (sign === '{' || sign === '[') depth++
    else if (sign === '}' || sign === ']') {
      depth--
      if (depth <= 0) return depth === 0 && at === text.length - 1
    }
  }
  return false
}

/** Whether each colon stands in an object, in a text without the contents of its strings. */
function hasColonsInObjectsOnly(text: string): boolean {
  const open: string[] = []
  for (const sign of text) {
    if (sign === '{' || sign === '[') open.push(sign)
    else if (sign === '}' || sign === ']') open.pop()
    else if (sign === ':' && open.at(-1) !== '{') return false
  }
  return true
}

/** Also of JSON that leaves parts out. */
export function looksLikeJsonText(input: string): boolean {
  const text = input.trim()
  if (!isBalancedJsonText(text)) return false
  const value = parseJson(text)
  if (typeof value === 'object' && value !== null) return true
  if (!OBJECT_START.test(text) && !ARRAY_START.test(text)) return false
  const bare = text.replace(STRINGS, '""')
  return bare.replace(TOKENS, '') === '' && hasColonsInObjectsOnly(bare)
}

/** Of JSON that has only begun to arrive. A list of numbers may become anything. */
const ARRIVING_START = /^\s*(?:\{\s*"[^"\r\n]*"\s*:|\[\s*\{\s*")/

interface FenceReading {
  /** Only the language counts. */
  readonly strict?: boolean
  /** More of the code is to come. */
  readonly isArriving?: boolean
}

/** Whether code is drawn as JSON: by the language of its fence, or by its look where that says none. */
export function isJsonFence(language: string, code: string, { strict, isArriving }: FenceReading = {}): boolean {
  const name = language.trim().toLowerCase()
  if (name !== '') return JSON_LANGUAGES.has(name)
  return !strict && (looksLikeJsonText(code) || (isArriving === true && ARRIVING_START.test(code)))
}
