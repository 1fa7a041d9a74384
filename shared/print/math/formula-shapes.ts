// What the parts of a formula's MathML stand for, for writers that build it anew.
import type { MathNode } from './mathml-tree'
import { mathNodeText } from './mathml-tree'

/** The signs over a letter, and the characters that join the letter before them. */
export const COMBINING_ACCENTS: Readonly<Record<string, string>> = {
  '^': '\u0302',
  '~': '\u0303',
  '¯': '\u0305',
  '˙': '\u0307',
  '¨': '\u0308',
  '˚': '\u030a',
  ˇ: '\u030c',
  '˘': '\u0306',
  '´': '\u0301',
  '`': '\u0300',
  '→': '\u20d7',
  '←': '\u20d6',
}

/** Lines over or under a whole term. */
export const OVERLINES = ['―', '‾', '_', '\u0332']

interface Fence {
  /** Empty where there is no bracket on that side. */
  readonly open: string
  readonly close: string
  readonly inner: readonly MathNode[]
}

const CLASS = 'data-mjx-texclass'

/** The brackets around a row that belong together. */
export function fenceOf({ children }: MathNode): Fence | undefined {
  const [first, ...others] = children
  const last = others.at(-1)
  if (first?.attrs[CLASS] !== 'OPEN' || last?.attrs[CLASS] !== 'CLOSE') return undefined
  return { open: mathNodeText(first).trim(), close: mathNodeText(last).trim(), inner: others.slice(0, -1) }
}

/** The cells of a table's row in the order in which they stand. The number of an equation is written before them. */
export const tableCells = ({ tag, children }: MathNode): readonly MathNode[] =>
  tag === 'mlabeledtr' ? [...children.slice(1), ...children.slice(0, 1)] : children

/** Whether the table holds lines of equations, and no matrix. */
export const isEquationTable = ({ attrs: { displaystyle, columnalign = '' } }: MathNode): boolean =>
  displaystyle === 'true' && /^(?:right left(?: right left)*|\S*)$/.test(columnalign)
