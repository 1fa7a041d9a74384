import { cn } from '@quendal/design-system/cn'
import { type ActionPhase, ActionPhaseGlyph } from '@quendal/design-system/press'
import type { ComponentProps } from 'react'
import { KitText } from './text'

const SIZES = { sm: 'size-icon-sm', md: 'size-icon', lg: 'size-icon-lg', xl: 'size-icon-xl' } as const

const BARS = Array.from({ length: 12 }, (_, bar) => ({ degrees: 30 * bar, opacity: 0.18 + (0.82 * (bar + 1)) / 12 }))

/** It moves from bar to bar. For who asks for less motion it breathes, since standing still would look stuck. */
const TURNING =
  'animate-[orvek-spin_1s_steps(12)_infinite] motion-reduce:animate-[orvek-breathe_2.4s_ease-in-out_infinite]'

export interface KitSpinnerProps extends ComponentProps<'svg'> {
  size?: keyof typeof SIZES
  /** What is being waited for. Without it the spinner is hidden from assistive technology. */
  label?: string
}

export function KitSpinner({ size = 'md', label, className, ...props }: KitSpinnerProps) {
  return (
    // biome-ignore lint/a11y/noSvgWithoutTitle: it is either named or hidden.
    <svg
      data-slot="spinner"
      viewBox="0 0 24 24"
      fill="currentColor"
      {...(label ? { role: 'status', 'aria-label': label } : { 'aria-hidden': true })}
      className={cn('ov-spinner shrink-0 text-label-secondary', TURNING, SIZES[size], className)}
      {...props}
    >
      {BARS.map(({ degrees, opacity }) => (
        <rect
          key={degrees}
          x={11}
          y={2}
          width={2}
          height={6}
          rx={1}
          transform={`rotate(${degrees} 12 12)`}
          opacity={opacity}
        />
      ))}
    </svg>
  )
}

export function KitPhaseGlyph({ phase, size = 'md' }: { phase: ActionPhase; size?: keyof typeof SIZES }) {
  if (phase === 'busy') return <KitSpinner size={size} className="text-current" />
  return <ActionPhaseGlyph phase={phase} className={SIZES[size]} />
}

export function WaitingStatus({ label, className, ...props }: ComponentProps<'div'> & { label: string }) {
  return (
    <div role="status" aria-busy className={cn('flex items-center gap-2', className)} {...props}>
      <KitSpinner />
      <KitText tone="secondary">{label}</KitText>
    </div>
  )
}
