import { ActionPhaseGlyph, type PressAction, useActionClick } from '@quendal/design-system/press'
import type { ReactNode } from 'react'

/** The least button that answers its press, for sections that show what lies beneath the design system's buttons. */
export function PressButton({ onPress, children }: { onPress: PressAction; children: ReactNode }) {
  const { phase, onClick } = useActionClick(onPress)
  return (
    <button
      type="button"
      aria-busy={phase === 'busy'}
      onClick={onClick}
      className="focus-ring relative grid min-h-control place-items-center rounded-control bg-control px-3 font-medium shadow-control hover:bg-accent active:brightness-95"
    >
      <span className={phase && 'opacity-0'}>{children}</span>
      {phase && <ActionPhaseGlyph phase={phase} className="absolute size-icon" />}
    </button>
  )
}
