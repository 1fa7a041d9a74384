// Formulas that need more than letters. The writer takes no drawing within a text, so each gets a line of its own there.
import { formulaLetters } from '../../math/formula-letters'
import { mathKey } from '../../math/formulas'
import { parseMathML } from '../../math/mathml-tree'
import type { FontFaces } from '../fonts/font-faces'
import type { DocumentInline, DocumentTree } from '../tree/document-tree'
import { inlineRuns, type Marks } from './inline-runs'
import { LINE_HEIGHT, PDF_COLORS } from './look'
import type { PdfContext } from './pdf-context'
import type { PdfNode } from './pdf-node'
import { setText } from './set-text'

/** Points of an "ex" in a text of one point. */
const EX = 0.442
const MATH_SIZE = 1.15

interface Drawing {
  readonly svg: string
  readonly width: number
  readonly height: number
}

/** What formulas don't draw themselves. It is escaped, in signs that every font has. */
const DRAWN_WORDS = /(?<=>)[^<>]+(?=<\/text>)/g

/** Names the fonts of words that the body's font lacks, such as Japanese ones. Each may have a few of their signs. */
const withWordFonts = (svg: string, { body, fallbacks }: FontFaces): string =>
  svg.replaceAll(DRAWN_WORDS, (text) =>
    Array.from(text, (sign) => {
      const codePoint = sign.codePointAt(0) ?? 0
      const font = body(codePoint) ? undefined : fallbacks.find(({ has }) => has(codePoint))?.name
      return font === undefined ? sign : `<tspan font-family="${font}">${sign}</tspan>`
    }).join(''),
  )

/** The formula as a drawing that is no wider than it may be; nothing when there is none. */
export function formulaDrawing(tex: string, display: boolean, { tree, faces, width }: PdfContext): Drawing | undefined {
  const { svg, widthEx, heightEx = 0, error } = tree.math.get(mathKey(tex, display)) ?? {}
  if (!svg || !widthEx || error !== undefined) return undefined
  const natural = widthEx * EX * MATH_SIZE * tree.settings.fontSize
  const shown = Math.min(width, natural)
  return {
    svg: withWordFonts(svg, faces)
      .replaceAll('currentColor', PDF_COLORS.text)
      // Some parts reach beyond the formula's own box, such as a long condition below a sum.
      .replace('<svg', '<svg overflow="visible"'),
    width: shown,
    height: (heightEx / widthEx) * shown,
  }
}

type Formula = Extract<DocumentInline, { type: 'math' }>

function isDrawn({ tex, display }: Formula, { math }: DocumentTree): boolean {
  const { mathml, svg, error } = math.get(mathKey(tex, display)) ?? {}
  return Boolean(svg && mathml) && error === undefined && !formulaLetters(parseMathML(mathml ?? ''))
}

interface Piece {
  readonly words: readonly DocumentInline[]
  /** After the words. */
  readonly formula?: Formula
}

/** The text cut behind each formula that must be drawn. */
function cutAtDrawings(inlines: readonly DocumentInline[], tree: DocumentTree): readonly Piece[] {
  const pieces: Piece[] = []
  let words: DocumentInline[] = []
  const cut = (formula: Formula) => {
    pieces.push({ words, formula })
    words = []
  }
  for (const inline of inlines) {
    if (inline.type === 'math' && isDrawn(inline, tree)) cut(inline)
    else if (!('children' in inline)) words.push(inline)
    else {
      for (const inner of cutAtDrawings(inline.children, tree)) {
        if (inner.words.length > 0) words.push({ ...inline, children: inner.words })
        if (inner.formula) cut(inner.formula)
      }
    }
  }
  return words.length > 0 || pieces.length === 0 ? [...pieces, { words }] : pieces
}

const SIGNS_AFTER = /^[.,;:!?)\]]+/

/** The signs right behind a formula stand beside it, not at the beginning of the next line. */
function withoutSignsBefore(words: readonly DocumentInline[]): [signs: string, words: readonly DocumentInline[]] {
  const [first, ...others] = words
  const signs = first?.type === 'text' ? (SIGNS_AFTER.exec(first.value)?.[0] ?? '') : ''
  if (first?.type !== 'text' || signs === '') return ['', words]
  const value = first.value.slice(signs.length).trimStart()
  return [signs, value === '' ? others : [{ ...first, value }, ...others]]
}

function drawingNode({ tex, display }: Formula, signs: string, isCentred: boolean, context: PdfContext): PdfNode[] {
  const drawing = formulaDrawing(tex, display, context)
  if (!drawing) return []
  const { svg, width, height } = drawing
  const size = context.tree.settings.fontSize
  const above = Math.max(0, (height - LINE_HEIGHT * size) / 2)
  const beside: PdfNode[] =
    signs === '' ? [] : [{ text: signs, width: '*', alignment: 'left', margin: [1, above, 0, 0] }]
  const margin = [0, 3, 0, 3] as const
  if (beside.length === 0) return [{ svg, width, margin, ...(isCentred && { alignment: 'center' }) }]
  return [{ columns: [...(isCentred ? [{ text: '', width: '*' }] : []), { svg, width }, ...beside], margin }]
}

interface TextOptions {
  readonly width?: number
  readonly marks?: Marks
  readonly isHyphenated?: boolean
  /** Whether formulas that stand by themselves do so in the middle. */
  readonly isCentred?: boolean
}

/** The words as text, with a drawing between the lines for each formula that letters can't write. */
export function textNode(
  inlines: readonly DocumentInline[],
  context: PdfContext,
  { width = context.width, marks = {}, isHyphenated = true, isCentred = false }: TextOptions = {},
): PdfNode {
  const setWords = (words: readonly DocumentInline[]): PdfNode =>
    setText(inlineRuns(words, context, marks), context, width, { isHyphenated })
  const pieces = cutAtDrawings(inlines, context.tree)
  if (!pieces.some(({ formula }) => formula)) return setWords(inlines)

  const nodes: PdfNode[] = []
  const draw = (formula: Formula, signs: string) =>
    nodes.push(...drawingNode(formula, signs, isCentred, { ...context, width }))
  let above: Formula | undefined
  for (const { words: written, formula } of pieces) {
    const [signs, words] = above ? withoutSignsBefore(written) : ['', written]
    if (above) draw(above, signs)
    if (words.some((word) => word.type !== 'text' || word.value.trim() !== '')) nodes.push(setWords(words))
    above = formula
  }
  if (above) draw(above, '')
  return { stack: nodes }
}
