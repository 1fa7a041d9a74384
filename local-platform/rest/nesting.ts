// PostgreSQL's own check of its stack does not work in WebAssembly. Input that it reads by deep recursion would
// overflow the real stack and break the database for everybody, so such input never gets there.
import { RestError } from './errors'

const MAX_DEPTH = 1000

/** Characters that may begin another level in JSON, a path, a pattern or a text search. */
const DEEPENING = /[[({>%*!]/g

/** Any mark that counts, as JSON may write it (`\u005b`). A text that is read again may escape the backslash too. */
const ESCAPED_MARK = /\\+u00(2[158a]|3e|5[bd]|7[bd])/gi

const withoutEscapes = (text: string) =>
  text.replace(ESCAPED_MARK, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)))

const tooDeep = () => new RestError('54001', 'stack depth limit exceeded')

/** In a regular expression or a text search, any character may cost a level. */
export function refuseLongPattern(pattern: string): void {
  if (pattern.length > MAX_DEPTH) throw tooDeep()
}

/** Brackets within a text count until its end, since a function may read that text as JSON. */
function isTooDeep(json: string): boolean {
  let depth = 0
  let textBeganAt: number | null = null
  for (const [mark] of withoutEscapes(json).matchAll(/\\.|["[\]{}]/g)) {
    if (mark === '"') [depth, textBeganAt] = textBeganAt === null ? [depth, depth] : [textBeganAt, null]
    else if (mark === '[' || mark === '{') depth++
    else if (mark === ']' || mark === '}') depth--
    if (depth > MAX_DEPTH) return true
  }
  return false
}

export function refuseDeepNesting(parameters: URLSearchParams, body: string): void {
  const levelsOf = (parameter: string[]) => withoutEscapes(parameter.join()).match(DEEPENING)?.length ?? 0
  if (isTooDeep(body) || [...parameters].some((parameter) => levelsOf(parameter) > MAX_DEPTH)) {
    throw tooDeep()
  }
}
