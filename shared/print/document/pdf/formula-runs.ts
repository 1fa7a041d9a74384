import { mathKey } from '../../math/formulas'
import { type MathNode, mathNodeText, parseMathML } from '../../math/mathml-tree'
import { isWinAnsi } from '../fonts/characters'
import { CODE_FONT } from '../fonts/pdf-writer'
import type { DocumentTree } from '../tree/document-tree'
import { PDF_COLORS } from './look'
import type { PdfRun } from './pdf-node'

type Marks = Pick<PdfRun, 'sup' | 'sub' | 'italics'>

const SPACED = new Set('=<>≤≥≈≠±×÷→←↔⇌⇒∈∉⊂⊆∪∩+−∼≡')
const LETTER = /^[A-Za-z\u0370-\u03ff]$/
const THIN_SPACE = '\u2009'
const SUP = { sup: true, sub: false }
const SUB = { sup: false, sub: true }

const runsOf = (node: MathNode | undefined, marks: Marks): PdfRun[] => (node ? nodeRuns(node, marks) : [])
const row = (nodes: readonly MathNode[], marks: Marks) => nodes.flatMap((node) => nodeRuns(node, marks))

function side(node: MathNode | undefined, marks: Marks): PdfRun[] {
  if (!node) return []
  const needsBrackets = node.children.length > 1 || mathNodeText(node).length > 1
  const runs = nodeRuns(node, marks)
  return needsBrackets ? [{ text: '(', ...marks }, ...runs, { text: ')', ...marks }] : runs
}

function nodeRuns(node: MathNode, marks: Marks): PdfRun[] {
  const { tag, children, text, attrs } = node
  const [first, second, third] = children
  const run = (written: string, more: Marks = {}): PdfRun[] =>
    written === '' ? [] : [{ text: written, ...marks, ...more }]
  switch (tag) {
    case 'mi':
      return run(text, LETTER.test(text) && attrs.mathvariant !== 'normal' ? { italics: true } : {})
    case 'mn':
    case 'mtext':
      return run(text)
    case 'mo':
      return run(SPACED.has(text) && !marks.sup && !marks.sub ? ` ${text} ` : text)
    case 'mspace':
      return run(THIN_SPACE)
    case 'msup':
    case 'mover':
      return [...runsOf(first, marks), ...runsOf(second, { ...marks, ...SUP })]
    case 'msub':
    case 'munder':
      return [...runsOf(first, marks), ...runsOf(second, { ...marks, ...SUB })]
    case 'msubsup':
    case 'munderover':
      return [...runsOf(first, marks), ...runsOf(second, { ...marks, ...SUB }), ...runsOf(third, { ...marks, ...SUP })]
    case 'mfrac':
      return [...side(first, marks), ...run('/'), ...side(second, marks)]
    case 'msqrt':
      return [...run('√('), ...row(children, marks), ...run(')')]
    case 'mroot':
      return [...runsOf(second, { ...marks, ...SUP }), ...run('√('), ...runsOf(first, marks), ...run(')')]
    case 'annotation':
    case 'annotation-xml':
    case 'mphantom':
      return []
    case 'mtable':
      return children.flatMap((line, index) => [
        ...(index > 0 ? run('; ') : []),
        ...line.children.flatMap((cell, place) => [...(place > 0 ? run(', ') : []), ...nodeRuns(cell, marks)]),
      ])
    default:
      return children.length > 0 ? row(children, marks) : run(text)
  }
}

/** A formula as text. One that couldn't be typeset shows its TeX. */
export function mathTextRuns(tex: string, display: boolean, { math, settings }: DocumentTree): PdfRun[] {
  const { mathml = '', error } = math.get(mathKey(tex, display)) ?? {}
  if (mathml !== '' && error === undefined) return nodeRuns(parseMathML(mathml), {})
  const sign = display ? '$$' : '$'
  return [
    {
      text: sign + tex + sign,
      fontSize: 0.9 * settings.fontSize,
      color: PDF_COLORS.danger,
      ...(isWinAnsi(tex) && { font: CODE_FONT }),
    },
  ]
}
