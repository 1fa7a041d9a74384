// PostgreSQL's own check of its stack does not work in WebAssembly. Input that it reads by deep recursion would
// overflow the real stack and break the database for everybody, so such input never gets there.
import { RestError } from './errors'

const MAX_DEPTH = 1000

/** Whatever may cost a level in JSON, a path, a pattern or a text search. */
const DEEPENING = /[[({>%*!]/g

const tooDeep = () => new RestError('54001', 'stack depth limit exceeded')

/** In a regular expression or a text search, any character may cost a level. */
export function refuseLongPattern(pattern: string): void {
  if (pattern.length > MAX_DEPTH) throw tooDeep()
}

/** Brackets within a text count until its end, since a function may read that text as JSON. */
function isTooDeep(json: string): boolean {
  let depth = 0
  let textBeganAt: number | null = null
  for (const [mark] of json.matchAll(/\\.|["[\]{}]/g)) {
    if (mark === '"') [depth, textBeganAt] = textBeganAt === null ? [depth, depth] : [textBeganAt, null]
    else if (mark === '[' || mark === '{') depth++
    else if (mark === ']' || mark === '}') depth--
    if (depth > MAX_DEPTH) return true
  }
  return false
}

export function refuseDeepNesting(parameters: URLSearchParams, body: string): void {
  const levelsOf = (parameter: string[]) => parameter.join().match(DEEPENING)?.length ?? 0
  if (isTooDeep(body) || [...parameters].some((parameter) => levelsOf(parameter) > MAX_DEPTH)) {
    throw tooDeep()
  }
}
