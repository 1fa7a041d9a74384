import type { Font } from 'fontkit'
import { loadPart } from '../load-part'
import type { RunStyle } from '../pdf/pdf-node'
import { isWinAnsi } from './characters'
import { BODY_FONT_FILES, CODE_FONT, SIGNS_FONT } from './pdf-writer'

interface FallbackFont {
  readonly name: string
  has(codePoint: number): boolean
}

/** Knows how wide texts are, and which font has a character. */
export interface FontFaces {
  /** In points. Without a size, the text has that of the document. */
  measure(text: string, style: RunStyle): number
  /** Whether the body's font has the character. */
  body(codePoint: number): boolean
  readonly fallbacks: readonly FallbackFont[]
}

/** The font in which the code keeps its letters below each other; nothing for the body's. */
export function codeFont(text: string, { fallbacks }: FontFaces): string | undefined {
  if (isWinAnsi(text)) return CODE_FONT
  return fallbacks.some(({ name }) => name === SIGNS_FONT) ? SIGNS_FONT : undefined
}

/** Every letter of the code's font is as wide as this part of its size. */
const CODE_WIDTH = 0.6

const bytesOf = (base64: string) => Uint8Array.from(atob(base64), (sign) => sign.charCodeAt(0))

type Face = (text: string) => number

/** The width of texts in a font of one point. Most words of a document come again and again. */
function faceOf(font: Font): Face {
  const widths = new Map<string, number>()
  return (text) => {
    const known = widths.get(text)
    if (known !== undefined) return known
    const width = font.layout(text).advanceWidth / font.unitsPerEm
    widths.set(text, width)
    return width
  }
}

export interface OpenedFont {
  readonly name: string
  readonly bytes: Uint8Array
}

export async function loadFontOpener(): Promise<(bytes: Uint8Array) => Font> {
  const { create } = await loadPart(() => import('fontkit'))
  return (bytes) => create(bytes) as Font
}

/** The body's font from its files in base64, with further fonts for what it lacks. */
export async function fontFaces(
  files: Readonly<Record<string, string>>,
  fontSize: number,
  others: readonly OpenedFont[],
): Promise<FontFaces> {
  const open = await loadFontOpener()
  const styles = Object.values(BODY_FONT_FILES).map((file) => open(bytesOf(files[file] ?? '')))
  const [regular] = styles
  const bodies = styles.map(faceOf)
  const opened = others.map(({ name, bytes }) => ({ name, font: open(bytes) }))
  const fallbacks = new Map(opened.map(({ name, font }) => [name, faceOf(font)]))
  return {
    measure(text, { font = '', bold = false, italics = false, fontSize: size = fontSize }) {
      if (font === CODE_FONT) return CODE_WIDTH * size * text.length
      const face = fallbacks.get(font) ?? bodies[(bold ? 1 : 0) + (italics ? 2 : 0)]
      return (face?.(text) ?? 0) * size
    },
    body: (codePoint) => regular?.hasGlyphForCodePoint(codePoint) ?? false,
    fallbacks: opened.map(({ name, font }) => ({ name, has: (codePoint) => font.hasGlyphForCodePoint(codePoint) })),
  }
}
