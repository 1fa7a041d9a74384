import type { ReactNode } from 'react'

interface HoleNoteProps {
  kind?: 'loading' | 'unsupported' | 'refused' | 'archived' | 'problem' | 'failed'
  children: ReactNode
}

export const HoleNote = ({ kind, children }: HoleNoteProps) => (
  <p
    data-render-block-note={kind}
    aria-busy={kind === 'loading' || undefined}
    className="text-callout text-label-secondary"
  >
    {children}
  </p>
)
