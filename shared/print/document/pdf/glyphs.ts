import { EMOJI_SEQUENCE, isJoiner, isWinAnsi } from '../fonts/characters'
import type { FontFaces } from '../fonts/font-faces'
import { BODY_FONT, CODE_FONT } from '../fonts/pdf-writer'
import type { PdfRun } from './pdf-node'

const EMOJI_FONT = 'NotoEmoji'
/** Signs like © are in every font, though they count as pictographs too. */
const FIRST_PICTOGRAPH = 0x2300

function emojiAt(text: string, at: number): string | undefined {
  EMOJI_SEQUENCE.lastIndex = at
  const found = EMOJI_SEQUENCE.exec(text)?.[0]
  const first = found?.codePointAt(0) ?? 0
  return found !== undefined && found.length === 1 && first < FIRST_PICTOGRAPH ? undefined : found
}

/** A character with the accents that stand on it, which only its own font can place there. */
const WITH_ACCENTS = /.[\u0300-\u036f\u20d0-\u20dc]+|./suy

function signAt(text: string, at: number): string {
  WITH_ACCENTS.lastIndex = at
  return WITH_ACCENTS.exec(text)?.[0] ?? ''
}

/** The letter that "ᵉ" raises, as in "3ᵉ". Among the usual ones those of other fonts would stand far apart. */
const letterRaisedIn = (sign: string): string | undefined =>
  /^\p{Lm}$/u.test(sign) ? /^[a-z]$/i.exec(sign.normalize('NFKD'))?.[0] : undefined

const codePointsOf = (text: string) => Array.from(text, (sign) => sign.codePointAt(0) ?? 0)

/** Runs of which each font has all characters. What no font has is left out, which `onDropped` hears. */
export function substituteGlyphs(runs: readonly PdfRun[], faces: FontFaces, onDropped: () => void): PdfRun[] {
  const emoji = faces.fallbacks.find(({ name }) => name === EMOJI_FONT)
  const fallbacks = new Map(faces.fallbacks.map(({ name, has }) => [name, has]))
  const otherFonts = [BODY_FONT, ...fallbacks.keys()]

  function canDraw(font: string | undefined, text: string): boolean {
    if (font === CODE_FONT) return isWinAnsi(text)
    const has = fallbacks.get(font ?? BODY_FONT) ?? faces.body
    return codePointsOf(text).every((codePoint) => codePoint < 32 || has(codePoint))
  }

  function cut(run: PdfRun): PdfRun[] {
    const { text } = run
    if (canDraw(run.font, text) && !codePointsOf(text).some(isJoiner)) return [run]

    const pieces: PdfRun[] = []
    const add = (piece: string, font: string | undefined, sup = run.sup) => {
      const last = pieces.at(-1)
      const look = { text: piece, ...(font && { font }), ...(sup && { sup }) }
      if (last && last.font === font && last.sup === sup)
        pieces[pieces.length - 1] = { ...last, text: last.text + piece }
      else if (font === run.font || font === BODY_FONT) pieces.push({ ...run, ...look })
      else pieces.push({ ...run, text: piece, ...(font && { font }), bold: false, italics: false })
    }
    const addSign = (sign: string) => {
      const letter = run.font === undefined && !canDraw(BODY_FONT, sign) && letterRaisedIn(sign)
      if (letter) return add(letter, undefined, true)
      const fonts = [run.font, ...otherFonts]
      const place = fonts.findIndex((font) => canDraw(font, sign))
      const parts = Array.from(sign)
      if (place >= 0) add(sign, fonts[place])
      // No font may have the letter with its accents, and yet have the letter.
      else if (parts.length > 1) parts.forEach(addSign)
      else onDropped()
    }
    for (let at = 0; at < text.length; ) {
      const sequence = emojiAt(text, at)
      if (sequence && emoji?.has(sequence.codePointAt(0) ?? 0)) {
        add(sequence, EMOJI_FONT)
        at += sequence.length
        continue
      }
      const sign = signAt(text, at)
      at += sign.length
      if (!isJoiner(sign.codePointAt(0) ?? 0)) addSign(sign)
    }
    return pieces
  }
  return runs.flatMap(cut)
}
