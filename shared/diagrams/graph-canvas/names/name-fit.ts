// How large a box's name is written, when the box shows nothing else.
import type { Size } from '@quendal/diagrams/layouts/graph'

/**
 * The name's face as it is drawn: its padding with its border, and the widths of letters in the page's own font, semibold,
 * as parts of the font size.
 */
export const NAME_FIT_METRICS = {
  padding: 11,
  lineHeight: 1.15,
  /** Of a letter among many. */
  glyph: 0.56,
  /** Of a letter in a wide word. */
  wordGlyph: 0.62,
  maxLines: 4,
  /** The smallest size that can be read, on the screen. */
  minScreenPx: 10,
  /** From this size on, a whole name is better than a larger one that is cut. */
  wholeMinScreenPx: 12,
} as const

const ROUNDING = 1e-9
const LEAST_ZOOM = 0.01

/** Chinese, Japanese and Korean signs, and emoji, are as wide as two letters. */
const WIDE = /[\u1100-\u115f\u2e80-\ua4cf\uac00-\ud7a3\uf900-\ufaff\ufe30-\ufe4f\uff00-\uff60\u{1f300}-\u{1faff}]/gu

/** How many letters the text is wide. */
export const lettersIn = (text: string): number => [...text].length + (text.match(WIDE)?.length ?? 0)

/** The parts of a word between which it may break: `order_items.total` is `order_`, `items.` and `total`. */
export const splitIdentifier = (word: string): readonly string[] => word.split(/(?<=[\p{L}\p{N}][_.])(?=[\p{L}_])/u)

export const charsPerLine = (width: number, fontSize: number): number =>
  Math.max(1, Math.floor(width / (NAME_FIT_METRICS.glyph * fontSize)))

const linesIn = (height: number, fontSize: number): number =>
  Math.max(1, Math.floor(height / (NAME_FIT_METRICS.lineHeight * fontSize) + ROUNDING))

interface Piece {
  readonly letters: number
  /** A space stands before it. */
  readonly startsWord: boolean
}

const piecesOf = (name: string): readonly Piece[] =>
  name
    .split(/\s+/)
    .flatMap((word) =>
      splitIdentifier(word).map((piece, index) => ({ letters: lettersIn(piece), startsWord: index === 0 })),
    )

/** On which line each piece stands, counted from 1. */
function breakIntoLines(pieces: readonly Piece[], perLine: number): readonly number[] {
  let line = 1
  let used = 0
  return pieces.map(({ letters, startsWord }) => {
    const needed = used === 0 ? letters : used + letters + (startsWord ? 1 : 0)
    if (needed > perLine && used > 0) {
      line += 1
      used = Math.min(letters, perLine)
    } else {
      used = Math.min(needed, perLine)
    }
    return line
  })
}

interface VisiblePieces {
  /** How many pieces show before the lines run out. */
  readonly pieces: number
  /** One of them is wider than the line. */
  readonly wordCut: boolean
}

export const visibleLabelPieces = (name: string, width: number, height: number, fontSize: number): VisiblePieces =>
  visiblePieces(piecesOf(name), { width, height }, fontSize)

function visiblePieces(pieces: readonly Piece[], { width, height }: Size, fontSize: number): VisiblePieces {
  const available = linesIn(height, fontSize)
  const lines = breakIntoLines(pieces, charsPerLine(width, fontSize))
  const shown = pieces.filter((_, index) => (lines[index] ?? 0) <= available)
  return {
    pieces: shown.length,
    wordCut: shown.some(({ letters }) => letters * NAME_FIT_METRICS.wordGlyph * fontSize > width),
  }
}

interface NameFit {
  /** In units of the canvas. */
  readonly fontSize: number
  readonly lines: number
  readonly height: number
  /** The name doesn't show whole. */
  readonly clamped: boolean
}

/** The name as large as the card allows, and large enough to be read at this zoom, whole where that is possible. */
export function fitNameLabel(name: string, card: Size, zoom: number): NameFit {
  const { padding, lineHeight, wordGlyph, maxLines, minScreenPx, wholeMinScreenPx } = NAME_FIT_METRICS
  const inner = { width: Math.max(1, card.width - 2 * padding), height: Math.max(1, card.height - 2 * padding) }
  const pieces = piecesOf(name.trim() || ' ')
  const longest = Math.max(1, ...pieces.map(({ letters }) => letters))
  const linesAt = (size: number) => breakIntoLines(pieces, charsPerLine(inner.width, size)).at(-1) ?? 1
  const fitsWhole = (size: number) => {
    const lines = linesAt(size)
    const isLowEnough = lines <= maxLines && lines * lineHeight * size <= inner.height
    return isLowEnough && longest * wordGlyph * size <= inner.width
  }

  const oneLine = inner.height / lineHeight
  const wordLimit = inner.width / (longest * wordGlyph)
  let wholeFit = 1
  // Halved each time: a text may ask for a box of any height.
  for (let tooLarge = Math.floor(oneLine) + 1; tooLarge - wholeFit > 1; ) {
    const size = Math.floor((wholeFit + tooLarge) / 2)
    if (fitsWhole(size)) wholeFit = size
    else tooLarge = size
  }
  const readable = minScreenPx / Math.max(zoom, LEAST_ZOOM)
  const wholeReadable = wholeMinScreenPx / Math.max(zoom, LEAST_ZOOM)

  let fontSize = Math.min(Math.max(wholeFit, readable), oneLine, wordLimit)
  const overflows = linesAt(fontSize) > linesIn(inner.height, fontSize)
  const isWholeReadable = wholeFit * zoom >= wholeMinScreenPx
  if (overflows && isWholeReadable) fontSize = wholeFit
  if (fontSize < wholeReadable && wholeReadable <= oneLine) fontSize = wholeReadable
  if (overflows && !isWholeReadable && wholeReadable <= oneLine) {
    const aim = visiblePieces(pieces, inner, wholeReadable)
    const showsAsMuch = (size: number) => {
      const shown = visiblePieces(pieces, inner, size)
      return shown.pieces >= aim.pieces && (!shown.wordCut || aim.wordCut)
    }
    while (fontSize > wholeReadable && !showsAsMuch(fontSize)) fontSize = Math.max(fontSize - 1, wholeReadable)
  }

  const lines = linesAt(fontSize)
  const available = linesIn(inner.height, fontSize)
  return {
    fontSize,
    lines: Math.min(lines, available),
    height: card.height,
    clamped: lines > available || longest * wordGlyph * fontSize > inner.width + ROUNDING,
  }
}
