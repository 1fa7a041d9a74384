import { escapeHtml } from '@quendal/kit/escape-html'
import { sanitizeMathSvg } from '../safe-html'
import { extractMath, MATH_PLACEHOLDER, onOneLine, withoutMathPlaceholders } from './formulas'
import { loadMathKit } from './math-kit'

export interface LabelOptions {
  readonly x: number
  readonly y: number
  readonly fontSize: number
  readonly fill: string
  readonly anchor?: 'middle' | 'start'
  readonly fontWeight?: number
  readonly fontFamily?: string
  readonly opacity?: number
}

/** A piece of the label's line, with the width that it takes. */
interface LabelPiece {
  readonly width: number
  draw(x: number): string
}

/** How wide a letter is, on the average, for its height. */
const LETTER_WIDTH = { regular: 0.56, bold: 0.6 }
const BOLD_FROM = 600
const EM = 1000

const round = (length: number) => Math.round(length * 100) / 100

const attributesOf = (values: Readonly<Record<string, string | number | undefined>>) =>
  Object.entries(values)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => ` ${name}="${escapeHtml(String(value))}"`)
    .join('')

const lettersOf = ({ fontSize, fontWeight, fontFamily = 'sans-serif', fill }: LabelOptions) => ({
  'font-size': fontSize,
  'font-weight': fontWeight,
  'font-family': fontFamily,
  fill,
})

function textPiece(text: string, options: LabelOptions): LabelPiece {
  const { fontSize, fontWeight = 400, y } = options
  return {
    width: text.length * fontSize * (fontWeight >= BOLD_FROM ? LETTER_WIDTH.bold : LETTER_WIDTH.regular),
    draw: (x) =>
      `<text${attributesOf({ x: round(x), y: round(y), 'text-anchor': 'start', ...lettersOf(options), 'xml:space': 'preserve' })}>${escapeHtml(text)}</text>`,
  }
}

const OPENING_TAG = /<svg(?:[^">]|"[^"]*")*>/
const OWN_PLACE = /\s(?:x|y|width|height|style)="[^"]*"/g
const VIEW_BOX = /\sviewBox="([^"]*)"/
const ERROR_MARK = /<merror|data-mjx-error|data-mml-node="merror"/

/** Nothing when the formula can't be set. */
async function formulaPiece(tex: string, { y, fontSize, fill }: LabelOptions): Promise<LabelPiece | undefined> {
  const drawn = await loadMathKit()
    .then((kit) => kit.svg(tex, false))
    .catch(() => undefined)
  if (drawn === undefined || ERROR_MARK.test(drawn)) return undefined
  const svg = sanitizeMathSvg(drawn)
  const [tag = ''] = OPENING_TAG.exec(svg) ?? []
  const box = (VIEW_BOX.exec(tag)?.[1] ?? '').trim().split(/\s+/).map(Number)
  const [, top = 0, width = 0, height = 0] = box
  if (box.length !== 4 || !box.every(Number.isFinite)) return undefined
  const scale = fontSize / EM
  return {
    width: width * scale,
    draw(x) {
      const place = attributesOf({
        x: round(x),
        y: round(y + top * scale),
        width: round(width * scale),
        height: round(height * scale),
        color: fill,
        fill,
        overflow: 'visible',
      })
      return svg.replace(tag, () => `<svg${place}${tag.slice('<svg'.length).replaceAll(OWN_PLACE, '')}`)
    },
  }
}

/** The text as one line of a drawing, with its formulas among the words. */
export async function mathTextSvg(text: string | null | undefined, options: LabelOptions): Promise<string> {
  const plain = withoutMathPlaceholders(text ?? '')
  const { x, y, anchor = 'middle', opacity } = options
  const { text: rest, spans } = extractMath(plain)
  if (spans.length === 0)
    return `<text${attributesOf({ x: round(x), y: round(y), 'text-anchor': anchor, ...lettersOf(options), opacity })}>${escapeHtml(plain)}</text>`

  const pieces: LabelPiece[] = []
  // Split at a pattern that captures, every second piece is the index of a formula.
  for (const [at, part] of rest.split(MATH_PLACEHOLDER).entries()) {
    const tex = onOneLine(spans[Number(part)]?.tex ?? '')
    if (at % 2 === 1) pieces.push((await formulaPiece(tex, options)) ?? textPiece(tex, options))
    else if (part !== '') pieces.push(textPiece(part, options))
  }
  const width = pieces.reduce((sum, piece) => sum + piece.width, 0)
  let left = anchor === 'middle' ? x - width / 2 : x
  let drawn = ''
  for (const piece of pieces) {
    drawn += piece.draw(left)
    left += piece.width
  }
  return `<g${attributesOf({ class: 'math-label', opacity })}>${drawn}</g>`
}
