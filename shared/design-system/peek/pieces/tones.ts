import { knownWord, type Word } from '@quendal/design-system/attributes'

/** The style sheet colours whatever carries one of these as its `data-tone`. */
const TONES = { neutral: true, info: true, success: true, warning: true, danger: true }

export type PeekTone = Word<keyof typeof TONES>

/** A word that is no tone of a peek is neutral. */
export const toneOf = (tone: PeekTone | null | undefined) => (tone ? (knownWord(TONES, tone) ?? 'neutral') : undefined)
