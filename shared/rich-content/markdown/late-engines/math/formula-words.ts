// A formula as one would read it to somebody. The engine reads the drawn letters and the MathML to screen readers, both
// in pieces, and their arrow keys never get past a formula in a line. The libraries that put formulas into words take
// megabytes, or know no matrices.
import type { Element, ElementContent } from 'hast'
import { nodeText } from '../../node-text'

const SIGNS: Readonly<Record<string, string>> = {
  '+': 'plus',
  '-': 'minus',
  '−': 'minus',
  '±': 'plus or minus',
  '×': 'times',
  '⋅': 'times',
  '*': 'times',
  '÷': 'divided by',
  '/': 'divided by',
  '=': 'equals',
  '≠': 'does not equal',
  '≈': 'is about',
  '<': 'is less than',
  '>': 'is greater than',
  '≤': 'is at most',
  '≥': 'is at least',
  '∈': 'in',
  '→': 'to',
  '⇒': 'implies',
  '∑': 'sum',
  '∏': 'product',
  '∫': 'integral',
  '∂': 'partial',
  '∞': 'infinity',
  '∣': 'bar',
  '|': 'bar',
  '(': 'open parenthesis',
  ')': 'close parenthesis',
  '[': 'open bracket',
  ']': 'close bracket',
  '{': 'open brace',
  '}': 'close brace',
  '′': 'prime',
  '′′': 'double prime',
  // Stands unseen between a function and what it is of.
  '\u2061': '',
}

const POWERS: Readonly<Record<string, string>> = {
  2: 'squared',
  3: 'cubed',
  '∘': 'degrees',
  '′': 'prime',
  '′′': 'double prime',
}
const ACCENTS: Readonly<Record<string, string>> = {
  '⃗': 'vector',
  '^': 'hat',
  ˉ: 'bar',
  '‾': 'bar',
  '~': 'tilde',
  '˙': 'dot',
}

const join = (parts: readonly string[]) => parts.filter(Boolean).join(' ')

/** Says where the part ends, unless it is a single word. */
const closed = (words: string, end: string) => (words.includes(' ') ? `${words}, end ${end},` : words)

function power(exponent: Element): string {
  return POWERS[nodeText(exponent)] ?? `to the power of ${closed(wordsOf(exponent), 'power')}`
}

function withLimits(base: Element, low: Element | undefined, high: Element | undefined): string {
  const sign = nodeText(base).replace('\u2061', '')
  const isLimit = /^(?:lim|max|min|sup|inf)/.test(sign)
  const from = low && `${isLimit ? 'as' : 'from'} ${wordsOf(low)}`
  return `${join([wordsOf(base), from ?? '', high ? `to ${wordsOf(high)}` : ''])} of`
}

const HAS_LIMITS = /^(?:[∑∏∫∬∭∮⋃⋂]|lim|max|min|sup|inf)/

function scripts(base: Element, low: Element | undefined, high: Element | undefined): string {
  if (HAS_LIMITS.test(nodeText(base))) return withLimits(base, low, high)
  return join([wordsOf(base), low ? `sub ${closed(wordsOf(low), 'sub')}` : '', high ? power(high) : ''])
}

function fraction(top: Element, bottom: Element, isBinomial: boolean): string {
  const [over, under] = [wordsOf(top), wordsOf(bottom)]
  if (isBinomial) return `${over} choose ${under}`
  return /\s/.test(over + under) ? `fraction ${over}, over ${under}, end fraction,` : `${over} over ${under}`
}

function table(rows: readonly Element[]): string {
  const lines = rows.map((row) => elementsIn(row).map(wordsOf).filter(Boolean).join(', '))
  if (lines.length === 1) return lines.join()
  return `${lines.map((line, index) => `row ${index + 1}: ${line}`).join('; ')}; end rows,`
}

const isElement = (node: ElementContent): node is Element => node.type === 'element'
const elementsIn = (element: Element) => element.children.filter(isElement)

function wordsOf(element: Element): string {
  const parts = elementsIn(element)
  const [first, second, third] = parts
  switch (element.tagName) {
    case 'annotation':
    case 'mphantom':
      return ''
    case 'mtable':
      return table(parts)
    case 'msqrt':
      return `square root of ${closed(join(parts.map(wordsOf)), 'root')}`
  }
  if (!first) {
    const text = nodeText(element).trim()
    return SIGNS[text] ?? text
  }
  if (!second) return wordsOf(first)
  switch (element.tagName) {
    case 'mfrac':
      return fraction(first, second, element.properties.linethickness === '0px')
    case 'mroot':
      return `${nodeText(second) === '3' ? 'cube root' : `root ${wordsOf(second)}`} of ${closed(wordsOf(first), 'root')}`
    case 'msub':
    case 'munder':
      return scripts(first, second, undefined)
    case 'msup':
      return scripts(first, undefined, second)
    case 'mover': {
      const accent = ACCENTS[nodeText(second)]
      return accent ? `${wordsOf(first)} ${accent}` : scripts(first, undefined, second)
    }
    case 'msubsup':
    case 'munderover':
      return scripts(first, second, third)
  }
  return join(parts.map(wordsOf))
}

/** The words for an element of MathML. */
export const formulaInWords = (element: Element): string =>
  wordsOf(element)
    .replaceAll(/\s+/g, ' ')
    .replaceAll(/ ?,(?: ?[,;])*/g, ',')
    .replace(/,$/, '')
