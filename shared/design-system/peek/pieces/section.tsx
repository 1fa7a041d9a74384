/*
 * Draws two framed groups for a card: a section with an optional label line, and a tinted callout
 * whose title line is drawn every time. Both hand their glyph to `LineGlyph` and place the
 * caller's content below that line.
 */
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'
import { LineGlyph, type PeekGlyph } from './glyph'
import { type PeekTone, toneOf } from './tones'

interface PeekSectionProps {
  label?: ReactNode
  icon?: PeekGlyph
  tone?: PeekTone
  /** The kind of its content was given explicitly. */
  source?: boolean
  children?: ReactNode
}

/**
 * A label or an icon alone is enough for the label line, and the small capitals are used only
 * where there is no icon. Without a tone `data-tone` is undefined, so React leaves the attribute
 * out.
 */
export function PeekSection({ label, icon, tone, source, children }: PeekSectionProps) {
  return (
    <div className="orvek-peek-section" data-tone={toneOf(tone)} data-kind-source={source ? 'explicit' : undefined}>
      {(isGiven(label) || icon) && (
        <div className={cn('orvek-peek-label', !icon && 'text-caption uppercase tracking-wider')}>
          <LineGlyph glyph={icon} />
          <span className="min-w-0">{label}</span>
        </div>
      )}
      {children}
    </div>
  )
}

export function PeekCallout({ icon, title, children }: { icon?: PeekGlyph; title: ReactNode; children?: ReactNode }) {
  return (
    <div className="flex flex-col gap-1 rounded-lg border border-primary/25 bg-primary/6 px-2.5 py-2">
      <div className="flex gap-1.5 font-semibold text-primary-ink *:text-inherit">
        <LineGlyph glyph={icon} />
        <span className="min-w-0">{title}</span>
      </div>
      {children}
    </div>
  )
}
