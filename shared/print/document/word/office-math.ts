import {
  BuilderElement,
  createMathBase,
  createMathNAryProperties,
  createMathSubScriptElement,
  createMathSuperScriptElement,
  MathFraction,
  MathRadical,
  MathRun,
  MathSubScript,
  MathSubSuperScript,
  MathSuperScript,
  Math as OfficeMath,
  type XmlComponent,
} from 'docx'
import { type MathNode, mathNodeText } from '../../math/mathml-tree'

type Part = MathRun

const SUMS = '∑∏∐⋃⋂'
const INTEGRALS = '∫∬∭∮'
const SCRIPTS = ['msubsup', 'munderover', 'msub', 'munder', 'msup', 'mover']
const THIN_SPACE = '\u2009'

const run = (text: string): Part[] => (text === '' ? [] : [new MathRun(text)])
/** Word takes no formula with a part that is missing. */
const filled = (parts: readonly Part[]): readonly Part[] => (parts.length > 0 ? parts : [new MathRun('')])
const child = (node: MathNode | undefined) => filled(node ? partsOf(node) : [])

/** A sign with limits, and everything after it in the row as what it is taken over. */
function naryOf(node: MathNode, rest: readonly MathNode[]): XmlComponent | undefined {
  const [base, second, third] = node.children
  const sign = base?.tag === 'mo' ? base.text.trim() : ''
  if (!SCRIPTS.includes(node.tag) || sign === '' || !(SUMS + INTEGRALS).includes(sign)) return undefined
  const hasBoth = node.tag === 'msubsup' || node.tag === 'munderover'
  const isUpper = node.tag === 'msup' || node.tag === 'mover'
  const lower = isUpper ? undefined : second
  const upper = hasBoth ? third : isUpper ? second : undefined
  return new BuilderElement({
    name: 'm:nary',
    children: [
      createMathNAryProperties({
        accent: sign,
        hasSubScript: lower !== undefined,
        hasSuperScript: upper !== undefined,
        limitLocationVal: INTEGRALS.includes(sign) ? 'subSup' : 'undOvr',
      }),
      createMathSubScriptElement({ children: lower ? child(lower) : [] }),
      createMathSuperScriptElement({ children: upper ? child(upper) : [] }),
      createMathBase({ children: filled(rowParts(rest)) }),
    ],
  })
}

function rowParts(nodes: readonly MathNode[]): Part[] {
  const parts: Part[] = []
  for (const [index, node] of nodes.entries()) {
    const nary = naryOf(node, nodes.slice(index + 1))
    if (nary) return [...parts, nary as Part]
    parts.push(...partsOf(node))
  }
  return parts
}

function partsOf(node: MathNode): Part[] {
  const { tag, children, text } = node
  const [first, second, third] = children
  switch (tag) {
    case 'mi':
    case 'mn':
    case 'mo':
    case 'mtext':
      return run(text)
    case 'mspace':
      return run(THIN_SPACE)
    case 'msup':
    case 'mover':
      return [new MathSuperScript({ children: child(first), superScript: child(second) }) as Part]
    case 'msub':
    case 'munder':
      return [new MathSubScript({ children: child(first), subScript: child(second) }) as Part]
    case 'msubsup':
    case 'munderover':
      return [
        new MathSubSuperScript({
          children: child(first),
          subScript: child(second),
          superScript: child(third),
        }) as Part,
      ]
    case 'mfrac':
      return [new MathFraction({ numerator: child(first), denominator: child(second) }) as Part]
    case 'msqrt':
      return [new MathRadical({ children: filled(rowParts(children)) }) as Part]
    case 'mroot':
      return [new MathRadical({ children: child(first), degree: child(second) }) as Part]
    case 'annotation':
    case 'annotation-xml':
    case 'mphantom':
      return []
    case 'mtable':
      return run(children.map((row) => row.children.map(mathNodeText).join(', ')).join('; '))
    default:
      return children.length > 0 ? rowParts(children) : run(text)
  }
}

/** The formula as Word's own, which people can edit there. */
export const mathmlToOfficeMath = (node: MathNode): OfficeMath =>
  new OfficeMath({ children: filled(naryOf(node, []) ? rowParts([node]) : partsOf(node)) })
