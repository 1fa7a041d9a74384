/*
 * Maps the outcome of a receipt to its mark, colour and label, and tells which outcomes count as
 * failures.
 */
import {
  BanGlyph,
  CheckGlyph,
  ClockGlyph,
  type Glyph,
  HammerGlyph,
  RotateCcwGlyph,
  TriangleAlertGlyph,
} from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'

interface OutcomeLook {
  readonly Glyph: Glyph
  readonly tone: string
  readonly label: string
}

const APPLIED: OutcomeLook = { Glyph: CheckGlyph, tone: 'text-primary-ink', label: 'Done' }

const RECEIPT_OUTCOMES: Readonly<Record<string, OutcomeLook>> = {
  applied: APPLIED,
  already_applied: { Glyph: RotateCcwGlyph, tone: 'text-muted-foreground', label: 'Already done' },
  proposed: { Glyph: ClockGlyph, tone: 'text-warning-ink', label: 'Waiting for input' },
  failed: { Glyph: TriangleAlertGlyph, tone: 'text-destructive-ink', label: 'Failed' },
  blocked: { Glyph: BanGlyph, tone: 'text-destructive-ink', label: 'Not applied' },
  pending: { Glyph: HammerGlyph, tone: 'text-warning-ink', label: 'Building' },
}

/**
 * An outcome that isn't in the table, such as "odd", looks like an applied one and reads "Done".
 */
export const outcomeLook = (outcome: string): OutcomeLook => ownValue(RECEIPT_OUTCOMES, outcome) ?? APPLIED

/**
 * Waiting and building are not failures, nor is an unknown outcome, so callers still offer links
 * and progress for them.
 */
export const isFailure = (outcome: string): boolean => outcome === 'failed' || outcome === 'blocked'
