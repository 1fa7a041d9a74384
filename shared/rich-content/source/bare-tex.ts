import { NextPlaces } from './next-places'

// biome-ignore format: a list of words reads better in rows
/** The TeX commands that begin an expression which somebody wrote without any signs around it. */
export const BARE_TEX_COMMANDS: ReadonlySet<string> = new Set([
  'frac', 'dfrac', 'tfrac', 'cfrac', 'binom', 'sqrt', 'times', 'cdot', 'div', 'pm', 'mp', 'le', 'ge', 'leq', 'geq',
  'neq', 'ne', 'approx', 'equiv', 'sim', 'simeq', 'propto', 'pi', 'theta', 'alpha', 'beta', 'gamma', 'Gamma', 'delta',
  'Delta', 'epsilon', 'varepsilon', 'lambda', 'Lambda', 'mu', 'sigma', 'Sigma', 'omega', 'Omega', 'phi', 'varphi',
  'Phi', 'rho', 'tau', 'eta', 'zeta', 'xi', 'psi', 'Psi', 'chi', 'kappa', 'nu', 'infty', 'sum', 'prod', 'int', 'iint',
  'oint', 'lim', 'log', 'ln', 'exp', 'sin', 'cos', 'tan', 'sec', 'csc', 'cot', 'arcsin', 'arccos', 'arctan', 'circ',
  'degree', 'overline', 'underline', 'vec', 'hat', 'bar', 'dot', 'ddot', 'angle', 'triangle', 'perp', 'parallel', 'cup',
  'cap', 'in', 'notin', 'subset', 'subseteq', 'supset', 'supseteq', 'emptyset', 'forall', 'exists', 'neg', 'land',
  'lor', 'rightarrow', 'Rightarrow', 'leftarrow', 'Leftarrow', 'leftrightarrow', 'Leftrightarrow', 'to', 'mapsto',
  'implies', 'iff', 'cdots', 'ldots', 'dots', 'mathbb', 'mathbf', 'mathrm', 'mathit', 'operatorname', 'partial',
  'nabla', 'prime', 'left', 'right', 'big', 'Big', 'ce', 'pu', 'text',
])

/** What is code or math already: how it opens and closes, and what it may not hold. */
const PROTECTED: readonly { readonly opener: string; readonly closer: string; readonly without: readonly string[] }[] =
  [
    { opener: '`', closer: '`', without: ['\n'] },
    { opener: '\\(', closer: '\\)', without: [] },
    { opener: '\\[', closer: '\\]', without: [] },
    { opener: '$$', closer: '$$', without: [] },
    { opener: '$', closer: '$', without: ['\n'] },
  ]

/**
 * Puts `\(` and `\)` around each TeX expression that stands in the text without any signs of math. With `powers` also
 * around those without a command, such as `x^{2}`, which in other texts may be anything.
 */
export function wrapBareTex(text: string, { powers = false } = {}): string {
  if (!text.includes('\\') && !(powers && text.includes('{'))) return text
  const places = new NextPlaces(text)
  const parts: string[] = []
  let copied = 0
  for (const { index } of text.matchAll(/[`$\\]/g)) {
    if (index < copied) continue
    const end = protectedEnd(text, index, places)
    if (end === -1) continue
    parts.push(wrapExpressions(text.slice(copied, index), powers), text.slice(index, end))
    copied = end
  }
  return parts.join('') + wrapExpressions(text.slice(copied), powers)
}

function protectedEnd(text: string, at: number, places: NextPlaces): number {
  for (const { opener, closer, without } of PROTECTED) {
    if (!text.startsWith(opener, at)) continue
    const start = at + opener.length
    const close = places.of(closer, start)
    const isWhole = close < text.length && without.every((char) => places.of(char, start) > close)
    // Two single signs next to each other hold nothing. They belong to a longer run.
    if (isWhole && (closer.length > 1 || close > start)) return close + closer.length
  }
  return -1
}

const COMMAND = /\\([A-Za-z]+)/g
const COMMAND_OR_POWER = /\\([A-Za-z]+)|(?<![\\A-Za-z])[A-Za-z][\^_](?=\{)/g

function wrapExpressions(text: string, powers: boolean): string {
  const parts: string[] = []
  let copied = 0
  let ends: ReadonlyMap<number, number> | undefined
  for (const { index, 0: start, 1: name } of text.matchAll(powers ? COMMAND_OR_POWER : COMMAND)) {
    if (index < copied || (name !== undefined && !BARE_TEX_COMMANDS.has(name))) continue
    ends ??= groupEnds(text)
    if (name === undefined && !ends.has(index + start.length)) continue
    if ((name === 'left' || name === 'right') && !ends.has(index)) continue
    const end = expressionEnd(text, index, ends)
    parts.push(text.slice(copied, index), `\\(${text.slice(index, end)}\\)`)
    copied = end
  }
  return parts.join('') + text.slice(copied)
}

/** `\left` and `\right` with the sign that each of them lets grow, then other commands, braces and brackets. */
const GROUP_MARK = /\\(left|right)(?![A-Za-z])[ \t]*(?:\\[A-Za-z]+|\\?[^\s\\])|\\[\s\S]|[{}[\]]/g
const ENDED_BY: Readonly<Record<string, string>> = { left: 'right', '{': '}', '[': ']' }

/** Where each balanced group ends, by where it begins: in braces, in brackets, or from `\left` to `\right`. */
function groupEnds(text: string): Map<number, number> {
  const ends = new Map<number, number>()
  const open: Readonly<Record<string, number[]>> = { right: [], '}': [], ']': [] }
  for (const { index, 0: written, 1: side } of text.matchAll(GROUP_MARK)) {
    const mark = side ?? written
    open[ENDED_BY[mark] ?? '']?.push(index)
    const start = open[mark]?.pop()
    if (start !== undefined) ends.set(start, index + written.length)
  }
  return ends
}

/** What an expression may consist of, and whether an operator stands before a letter that is a part of it. */
const PIECES: readonly { readonly pattern: RegExp; readonly hasGroups: boolean; readonly isOperator: boolean }[] = [
  { pattern: /\\(?!(?:left|right)(?![A-Za-z]))[A-Za-z]+/y, hasGroups: true, isOperator: false },
  { pattern: /\d+(?:\.\d+)?/y, hasGroups: false, isOperator: false },
  { pattern: /[-+=<>^_*/]/y, hasGroups: true, isOperator: true },
]
const LONE_LETTER = /[A-Za-z](?![A-Za-z])/y

function expressionEnd(text: string, start: number, ends: ReadonlyMap<number, number>): number {
  const readAt = (pattern: RegExp, at: number) => {
    pattern.lastIndex = at
    return pattern.test(text) ? pattern.lastIndex : undefined
  }
  let end = start
  // Only a power begins with a letter.
  let isAfterOperator = text[start] !== '\\'
  for (;;) {
    let at = end
    while (text[at] === ' ' || text[at] === '\t') at++
    const piece = PIECES.find(({ pattern }) => readAt(pattern, at) !== undefined)
    let next = piece ? piece.pattern.lastIndex : text[at] === '[' ? undefined : ends.get(at)
    if (next === undefined && isAfterOperator) next = readAt(LONE_LETTER, at)
    if (next === undefined) break
    for (let group = piece?.hasGroups ? ends.get(next) : undefined; group !== undefined; group = ends.get(next))
      next = group
    end = next
    isAfterOperator = piece?.isOperator ?? false
  }
  while (end > start && /[\s+\-=<>*/]/.test(text.charAt(end - 1))) end--
  return end
}
