// Finds what must not travel with a page's messages or stand in a report: keys, tokens and passwords in texts.
import { isRecord } from '@quendal/kit/unknown-value'

const SHAPES = ['bearer', 'jwt', 'key', 'credentials', 'hex', 'run'] as const
type SecretShape = (typeof SHAPES)[number]

interface FoundSecret {
  readonly from: number
  readonly to: number
  readonly shape: SecretShape
}

// The look-behinds keep a pattern from starting again inside a run that it has read in vain.
const PATTERNS: readonly (readonly [SecretShape, RegExp])[] = [
  // People also write of a "basic plan": a credential is long, and no word.
  ['bearer', /\b(?:[Bb]earer|BEARER|[Bb]asic|BASIC)[ \t]{1,20}(?=[\w.~+/-]*(?:\d|=|[a-z][A-Z]))[\w.~+/=-]{16,}/g],
  ['jwt', /(?<![\w-])eyJ[\w-]{6,}\.[\w-]{6,}\.[\w-]{4,}/g],
  ['key', /(?<![\w-])(?:sk|pk|rk)[-_][\w-]{8,}/g],
  ['key', /(?<![\w-])(?:gh[opsur]|github_pat|glpat|xox[abeoprs]|xapp|sbp|sb_secret)[-_][\w-]{10,}/g],
  ['key', /\b(?:AKIA|ASIA)[A-Z\d]{16}\b/g],
  ['key', /(?<![\w-])AIza[\w-]{30,}/g],
  ['credentials', /(?<=\/\/)[^\s/:@]{1,200}:[^\s/@]{1,200}(?=@)/g],
  ['hex', /\b(?=[\da-f]*\d)(?=\d*[a-f])[\da-f]{32,}\b/gi],
]

const RUN = /(?<![\w+-])[\w+-]+={0,2}/g
const LONG_RUN = 40

const lettersOf = (run: string) => run.replace(/=+$/, '')

function* runsIn(text: string, least: number): Generator<FoundSecret> {
  for (const { 0: run, index } of text.matchAll(RUN)) {
    if (lettersOf(run).length < least || !/\d/.test(run) || !/[a-z]/i.test(run)) continue
    yield { from: index, to: index + run.length, shape: 'run' }
  }
}

interface SecretOptions {
  readonly shapes?: readonly SecretShape[]
  /** From which length a run of letters and digits counts; 0 lets all pass. */
  readonly longRun?: number
}

/** Every place that looks like a secret, by shape. One place may have several shapes. */
export function findSecretShapes(
  text: string,
  { shapes = SHAPES, longRun = LONG_RUN }: SecretOptions = {},
): FoundSecret[] {
  const found = PATTERNS.filter(([shape]) => shapes.includes(shape)).flatMap(([shape, pattern]) =>
    Array.from(text.matchAll(pattern), ({ 0: match, index }) => ({ from: index, to: index + match.length, shape })),
  )
  return longRun > 0 && shapes.includes('run') ? [...found, ...runsIn(text, longRun)] : found
}

const TOKEN_KEY =
  /^(?:(?:access|refresh|id|provider|session|auth|bearer)[-_]?token|provider[-_]?refresh[-_]?token|authorization|bearer|jwt|api[-_]?key|service[-_]?role[-_]?key)$/i

/** Whether a field of this name holds a credential. */
export const isTokenKey = (key: string): boolean => TOKEN_KEY.test(key)

const DEEPEST = 32

/** Where in a JSON value the first credential stands. */
export function findTokenPath(value: unknown, path = '', depth = 0): string | undefined {
  if (depth > DEEPEST) return undefined
  if (typeof value === 'string') {
    const isToken = findSecretShapes(value, { shapes: ['jwt', 'bearer'] }).length > 0
    return isToken ? path || '(value)' : undefined
  }
  if (Array.isArray(value)) {
    for (const [index, item] of value.entries()) {
      const found = findTokenPath(item, `${path}[${index}]`, depth + 1)
      if (found !== undefined) return found
    }
    return undefined
  }
  if (!isRecord(value)) return undefined
  for (const [key, member] of Object.entries(value)) {
    const memberPath = path ? `${path}.${key}` : key
    const found = isTokenKey(key) ? memberPath : findTokenPath(member, memberPath, depth + 1)
    if (found !== undefined) return found
  }
  return undefined
}
