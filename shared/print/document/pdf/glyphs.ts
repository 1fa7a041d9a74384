import { EMOJI_SEQUENCE, isJoiner, isWinAnsi } from '../fonts/characters'
import type { FontFaces } from '../fonts/font-faces'
import { BODY_FONT, CODE_FONT } from '../fonts/pdf-writer'
import type { PdfRun } from './pdf-node'

const EMOJI_FONT = 'NotoEmoji'
/** Signs like © are in every font, though they count as pictographs too. */
const FIRST_PICTOGRAPH = 0x2300

const isDrawable = (codePoint: number, isCode: boolean, faces: FontFaces) =>
  codePoint < 32 || (isCode ? isWinAnsi(String.fromCodePoint(codePoint)) : faces.body(codePoint))

function emojiAt(text: string, at: number): string | undefined {
  EMOJI_SEQUENCE.lastIndex = at
  const found = EMOJI_SEQUENCE.exec(text)?.[0]
  const first = found?.codePointAt(0) ?? 0
  return found !== undefined && found.length === 1 && first < FIRST_PICTOGRAPH ? undefined : found
}

/** Runs of which each font has all characters. What no font has is left out, which `onDropped` hears. */
export function substituteGlyphs(runs: readonly PdfRun[], faces: FontFaces, onDropped: () => void): PdfRun[] {
  const emoji = faces.fallbacks.find(({ name }) => name === EMOJI_FONT)

  function cut(run: PdfRun): PdfRun[] {
    const { text } = run
    const isCode = run.font === CODE_FONT
    const isWhole = Array.from(text, (sign) => sign.codePointAt(0) ?? 0).every(
      (codePoint) => isDrawable(codePoint, isCode, faces) && !isJoiner(codePoint),
    )
    if (isWhole) return [run]

    const pieces: PdfRun[] = []
    const add = (piece: string, font: string | undefined) => {
      const last = pieces.at(-1)
      if (last && last.font === font) pieces[pieces.length - 1] = { ...last, text: last.text + piece }
      else if (font === run.font || font === BODY_FONT) pieces.push({ ...run, text: piece, ...(font && { font }) })
      else pieces.push({ ...run, text: piece, ...(font && { font }), bold: false, italics: false })
    }
    for (let at = 0; at < text.length; ) {
      const sequence = emojiAt(text, at)
      if (sequence && emoji?.has(sequence.codePointAt(0) ?? 0)) {
        add(sequence, EMOJI_FONT)
        at += sequence.length
        continue
      }
      const codePoint = text.codePointAt(at) ?? 0
      const sign = String.fromCodePoint(codePoint)
      at += sign.length
      if (isJoiner(codePoint)) continue
      if (isDrawable(codePoint, isCode, faces)) add(sign, run.font)
      else if (isCode && faces.body(codePoint)) add(sign, BODY_FONT)
      else {
        const fallback = faces.fallbacks.find(({ has }) => has(codePoint))
        if (fallback) add(sign, fallback.name)
        else onDropped()
      }
    }
    return pieces
  }
  return runs.flatMap(cut)
}
