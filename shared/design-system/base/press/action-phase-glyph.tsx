import { lazyWithRecovery } from '@quendal/kit/lazy'
import { Suspense } from 'react'
import { BusyGlyph } from './busy-glyph'
import { importPressAnswer, loadedPressAnswer } from './load-answer'
import type { ActionPhase } from './phases'

const LazySettledGlyph = /* @__PURE__ */ lazyWithRecovery(async () => ({
  default: (await importPressAnswer()).SettledGlyph,
}))

/** What a button shows of its press. It has no size of its own: the button's rule for glyphs gives it one. */
export function ActionPhaseGlyph({ phase, className }: { phase: ActionPhase; className?: string }) {
  if (phase === 'busy') return <BusyGlyph className={className} />
  const SettledGlyph = loadedPressAnswer()?.SettledGlyph ?? LazySettledGlyph
  return (
    <Suspense fallback={null}>
      <SettledGlyph phase={phase} className={className} data-action-glyph={phase} />
    </Suspense>
  )
}
