/*
 * Rewrites a TeX formula as plain text through a fixed chain of replacements on the whole string,
 * without parsing it. Fractions and roots are resolved first, from the inside out; matrices,
 * spacing, brackets, signs and scripts follow, and leftover commands lose their backslash last.
 */
import { ownValue } from '@quendal/kit/own-value'

const SIGNS: Readonly<Record<string, string>> = {
  times: '×',
  div: '÷',
  pm: '±',
  cdot: '·',
  leq: '≤',
  geq: '≥',
  neq: '≠',
  approx: '≈',
  infty: '∞',
  pi: 'π',
  theta: 'θ',
  alpha: 'α',
  beta: 'β',
  Delta: 'Δ',
  delta: 'δ',
  sum: 'Σ',
  prod: '∏',
  int: '∫',
  lim: 'lim',
  rightarrow: '→',
  to: '→',
}

/**
 * The patterns below allow no braces inside an argument, so nested fractions need a pass for each
 * level; this bounds them.
 */
const MOST_PASSES = 8
const FRACTION = /\\[dt]?frac\{([^{}]*)\}\{([^{}]*)\}/g
const ROOT = /\\sqrt\{([^{}]*)\}/g
const MATRIX = /\\begin\{([bpvBV]?matrix)\}(.*?)\\end\{\1\}/gs

/** Whether a part of a fraction means the same without brackets. */
const isSingle = (part: string) => /^(?:[\w.]+|\\[A-Za-z]+)$/.test(part) || /^\([^()]*\)$/.test(part)

const asPart = (part: string) => (isSingle(part.trim()) ? part.trim() : `(${part.trim()})`)

/** A fraction among its neighbours: `2\\frac{a}{b}c` is a product. */
function plainFraction(whole: string, above: string, below: string, at: number, text: string): string {
  const written = `${asPart(above)}/${asPart(below)}`
  const [before, after] = [text[at - 1] ?? '', text[at + whole.length] ?? '']
  // A digit before a fraction of numbers makes a mixed number: `2\frac{1}{2}` becomes `2 1/2`,
  // which would read as 21/2 without the space.
  if (/\d/.test(before) && /^\d+\/\d+$/.test(written) && !/\w/.test(after)) return ` ${written}`
  return /[\w)^/]/.test(before) || /[\w(^]/.test(after) ? `(${written})` : written
}

const BRACKETS: Readonly<Record<string, readonly [string, string]>> = {
  pmatrix: ['(', ')'],
  bmatrix: ['[', ']'],
  Bmatrix: ['{', '}'],
  vmatrix: ['|', '|'],
  Vmatrix: ['‖', '‖'],
}

/** Its cells with commas between them, and its rows with semicolons. */
function plainMatrix(_whole: string, name: string, rows: string): string {
  const written = rows.split('\\\\').map((row) =>
    row
      .split('&')
      .map((cell) => cell.trim())
      .join(', '),
  )
  // A plain `matrix` has no entry and gets no brackets.
  const [opener, closer] = ownValue(BRACKETS, name) ?? ['', '']
  // A row break behind the last row leaves an empty row, dropped here.
  return `${opener}${written.filter((row) => row !== '').join('; ')}${closer}`
}

/** A formula as one would type it without TeX. */
export function plainTex(tex: string): string {
  let text = tex
  for (let pass = 0; pass < MOST_PASSES; pass++) {
    const before = text
    text = text.replace(FRACTION, plainFraction).replace(ROOT, '√($1)')
    if (text === before) break
  }
  // Matrices come before the step that blanks row breaks, which they are cut at. Unknown commands
  // pass the sign step unchanged, so that a later one can unwrap `\text{ab}` to `ab`.
  return text
    .replace(MATRIX, plainMatrix)
    .replace(/\\(?:begin|end)\{[^{}]*\}|\\\\|\\[,;:]/g, ' ')
    .replace(/\\!/g, '')
    .replace(/\\(?:left|right)\\?([()[\]{}|])/g, '$1')
    .replace(/\\([A-Za-z]+)/g, (command, name: string) => ownValue(SIGNS, name) ?? command)
    .replace(/([_^])\{([^{}]*)\}/g, (_, sign: string, inner: string) => sign + asPart(inner))
    .replace(/\\[A-Za-z]+\{([^{}]*)\}/g, '$1')
    .replace(/\\([A-Za-z]+)/g, '$1')
    .trim()
}
