// What follows a settled press. It is loaded when the page is idle, or by the first press that needs it.
import { CheckGlyph, CircleAlertGlyph, type GlyphProps } from '@quendal/icons/glyphs'
import { isAbort } from '@quendal/kit/is-abort'
import { type PressOutcome, verdictOf } from './outcome'
import { ACTION_MIN_BUSY_MS, type PressRecord, type SettledPhase } from './phases'
import { declinedCount } from './questions'
import { reportUnansweredFailure, sayItFailed } from './say-it-failed'

export { isAbort, reportUnansweredFailure, sayItFailed }

/** Settles the press, and tells a failure that nothing else has told. */
export async function answerPress(press: PressRecord, outcome: PressOutcome): Promise<void> {
  const verdict = verdictOf(outcome)
  // The wait also gives an action time to show a failure of its own. A clock set back must not lengthen it.
  const waitMs = ACTION_MIN_BUSY_MS - Math.max(0, Date.now() - press.started)
  if (waitMs > 0) await new Promise((resolve) => setTimeout(resolve, waitMs))

  const inline = press.inlineError()
  if (verdict.is === 'failure' && verdict.cause !== undefined && !inline) {
    reportUnansweredFailure(verdict.cause, press.noticesBefore)
  }
  if (!press.owns()) return

  // An action may tell its failure and then fulfil. What is told elsewhere meanwhile says nothing of this press.
  const toldByAction = press.showedNotice || inline === 'in form'
  if (verdict.is === 'aborted') press.rest()
  else if (verdict.is === 'failure' || toldByAction) press.settle('failed')
  else if (declinedCount() > press.declinesBefore) press.rest()
  else press.settle('done')
}

export function SettledGlyph({ phase, ...props }: GlyphProps & { phase: SettledPhase }) {
  return phase === 'done' ? <CheckGlyph {...props} /> : <CircleAlertGlyph {...props} />
}
