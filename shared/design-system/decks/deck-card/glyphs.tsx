/*
 * Maps an answer's meaning, its tone or its edge to an icon and draws the first that applies. The
 * tables for meanings and directions are typed over their full key sets, so a new member without
 * an icon fails to compile. Tones are looked up loosely and may give nothing.
 */
import { isMeaning, type Meaning } from '@quendal/design-system/deck-rules/choices'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { CardChoice } from '@quendal/design-system/deck-rules/records'
import {
  ArchiveGlyph,
  ArrowDownGlyph,
  ArrowLeftGlyph,
  ArrowRightGlyph,
  ArrowUpGlyph,
  BookmarkGlyph,
  CheckGlyph,
  ClockGlyph,
  FlagGlyph,
  type Glyph,
  InfoGlyph,
  MergeGlyph,
  PencilGlyph,
  SendGlyph,
  SkipForwardGlyph,
  StarGlyph,
  StickyNoteGlyph,
  ThumbsUpGlyph,
  Trash2Glyph,
  XGlyph,
} from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'

const MEANING_GLYPHS: Readonly<Record<Meaning, Glyph>> = {
  yes: CheckGlyph,
  no: XGlyph,
  later: ClockGlyph,
  skip: SkipForwardGlyph,
  approve: ThumbsUpGlyph,
  flag: FlagGlyph,
  edit: PencilGlyph,
  merge: MergeGlyph,
  keep: BookmarkGlyph,
  archive: ArchiveGlyph,
  delete: Trash2Glyph,
  note: StickyNoteGlyph,
  info: InfoGlyph,
  star: StarGlyph,
  send: SendGlyph,
}

const TONE_GLYPHS: Readonly<Record<string, Glyph>> = { success: CheckGlyph, destructive: XGlyph, warning: ClockGlyph }

const ARROW_GLYPHS: Readonly<Record<Direction, Glyph>> = {
  right: ArrowRightGlyph,
  up: ArrowUpGlyph,
  left: ArrowLeftGlyph,
  down: ArrowDownGlyph,
}

/**
 * The same four edges as plain characters, for places that need text and not an element.
 */
export const ARROW_MARKS: Readonly<Record<Direction, string>> = { right: '→', up: '↑', left: '←', down: '↓' }

interface AnswerGlyphProps {
  answer: Pick<CardChoice, 'icon' | 'meaning' | 'tone'>
  dir?: Direction | null
  /** Draws what the answer means, before the arrow of its edge. */
  meaning?: boolean
}

/** The answer's own icon, else the glyph of what it means, else its edge's arrow. */
export function AnswerGlyph({ answer, dir, meaning }: AnswerGlyphProps) {
  // Only undefined counts as no icon. An icon of null is returned as it is, which draws nothing
  // and also holds back the glyphs below.
  if (answer.icon !== undefined) return answer.icon
  // The tone is asked only when the meaning is not a known one, so a warning without a meaning
  // gets the clock.
  const Meant =
    meaning && (isMeaning(answer.meaning) ? MEANING_GLYPHS[answer.meaning] : ownValue<Glyph>(TONE_GLYPHS, answer.tone))
  if (Meant) return <Meant aria-hidden data-sd-meaning="" />
  // Callers that pass no dir, such as ChoicesRow, get no arrow, so the result can be null.
  const Arrow = dir && ARROW_GLYPHS[dir]
  return Arrow ? <Arrow aria-hidden data-sd-arrow="" /> : null
}
