/*
 * Shows what a check came to as a coloured word, mostly with a glyph before it, where a given
 * label takes the place of the word.
 */
import { knownWord, type WordOf } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { CircleCheckGlyph, CircleQuestionMarkGlyph, CircleXGlyph, TriangleAlertGlyph } from '@quendal/icons/glyphs'

import type { ReactNode } from 'react'

const STATUSES = {
  neutral: { word: 'Not evaluated', Glyph: undefined, color: 'text-foreground' },
  ok: { word: 'Passed', Glyph: CircleCheckGlyph, color: 'text-success-ink' },
  caution: { word: 'Attention', Glyph: TriangleAlertGlyph, color: 'text-warning-ink' },
  error: { word: 'Failed', Glyph: CircleXGlyph, color: 'text-destructive-ink' },
  unknown: { word: 'Unknown', Glyph: CircleQuestionMarkGlyph, color: 'text-foreground' },
} as const

/**
 * Derived from the table above, so a new status is added there.
 */
export type CheckStatus = WordOf<typeof STATUSES>

/** What a check came to. */
export function StatusToken({ status, label }: { status: CheckStatus; label?: ReactNode }) {
  // A status that `knownWord` does not find in the table is shown as "Unknown"; without the
  // fallback the lookup would give undefined and the destructuring would throw.
  const { word, Glyph, color } = STATUSES[knownWord(STATUSES, status) ?? 'unknown']
  return (
    <span className={`orvek-config-status wrap-anywhere inline-flex items-center gap-1.5 text-callout ${color}`}>
      {Glyph && <Glyph aria-hidden className="size-3.5 shrink-0" />}
      {isGiven(label) ? label : word}
    </span>
  )
}
