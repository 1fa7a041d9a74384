/*
 * Draws a small mark in the colour of a status, as a filled dot, a ring or a check. Tone and
 * variant words are first resolved against their tables, and the resolved words then drive the
 * colour, the classes and the data attributes alike. The colour is set once on the span, and each
 * shape takes it up as the current colour.
 */
import { knownWord, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import type { ComponentProps } from 'react'

/** Each colour can be replaced by a custom property that holds hue, saturation and lightness. */
export const STATUS_COLORS = {
  info: 'hsl(var(--dot-info, 217 91% 60%))',
  warning: 'hsl(var(--dot-warning, 38 92% 50%))',
  danger: 'hsl(var(--dot-danger, 0 84% 60%))',
  success: 'hsl(var(--dot-success, 142 71% 45%))',
}

/**
 * Neutral is added here and not above, so users of the exported colours get the four coloured
 * states alone.
 */
const TONES = { ...STATUS_COLORS, neutral: 'hsl(var(--muted-foreground))' }

export type StatusTone = keyof typeof TONES

const VARIANTS = {
  solid: 'size-1.5 rounded-full bg-current',
  ring: 'size-2 rounded-full border-[1.5px] border-current bg-transparent',
  check: 'size-2.5',
}

export interface StatusDotProps extends ComponentProps<'span'> {
  tone: WordOf<typeof TONES>
  variant?: WordOf<typeof VARIANTS>
  /** Without one the dot only repeats what a text beside it says, and is not read aloud. */
  label?: string
}

export function StatusDot({ tone, variant, label, className, style, children, ...props }: StatusDotProps) {
  // An unknown tone is drawn as neutral and an unknown variant as solid, and the data attributes
  // carry these results, not the words that were given.
  const knownTone = knownWord(TONES, tone) ?? 'neutral'
  const look = knownWord(VARIANTS, variant) ?? 'solid'
  // Only the neutral dot and ring are dimmed; a neutral check keeps its full strength.
  const isFaint = knownTone === 'neutral' && look !== 'check'
  // The caller's style follows the colour and the remaining props come last, so both can override
  // what is set here. Children are drawn inside a dot or ring, but a check replaces them.
  return (
    <span
      data-slot="status-dot"
      data-tone={knownTone}
      data-variant={look}
      {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
      className={cn('inline-block shrink-0', VARIANTS[look], isFaint && 'opacity-50', className)}
      style={{ color: TONES[knownTone], ...style }}
      {...props}
    >
      {look === 'check' ? (
        <svg
          aria-hidden="true"
          viewBox="0 0 10 10"
          fill="none"
          stroke="currentColor"
          strokeWidth={1.75}
          strokeLinecap="round"
          strokeLinejoin="round"
          className="size-full"
        >
          <path d="M1.75 5.25 4 7.5 8.25 2.75" />
        </svg>
      ) : (
        children
      )}
    </span>
  )
}
