import {
  ChevronRightGlyph,
  CircleAlertGlyph,
  CircleCheckGlyph,
  CircleQuestionMarkGlyph,
  CircleXGlyph,
  InfoGlyph,
  MessageSquareGlyph,
  StarGlyph,
  StickyNoteGlyph,
  TriangleAlertGlyph,
  ZapGlyph,
} from '@quendal/icons/glyphs'
import type { CalloutType } from '../callouts'

const GLYPHS: Readonly<Record<CalloutType, typeof InfoGlyph>> = {
  note: StickyNoteGlyph,
  tip: ZapGlyph,
  important: StarGlyph,
  warning: TriangleAlertGlyph,
  caution: CircleXGlyph,
  info: InfoGlyph,
  success: CircleCheckGlyph,
  question: CircleQuestionMarkGlyph,
  quote: MessageSquareGlyph,
}

export function CalloutIcon({ 'data-type': type = '' }: { 'data-type'?: string }) {
  if (type === 'chevron') {
    return (
      <span
        aria-hidden
        className="ms-auto shrink-0 transition-transform in-open:rotate-90 motion-reduce:transition-none"
      >
        <ChevronRightGlyph className="size-4" />
      </span>
    )
  }
  const Glyph = Object.hasOwn(GLYPHS, type) ? GLYPHS[type as CalloutType] : CircleAlertGlyph
  return (
    <span aria-hidden className="shrink-0">
      <Glyph className="size-4" />
    </span>
  )
}
