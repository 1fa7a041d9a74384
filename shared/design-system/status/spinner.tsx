/*
 * Translates a size word and a tone word into classes and leaves the drawing to the shared busy
 * glyph.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { BusyGlyph } from '@quendal/design-system/press'
import { ownValue } from '@quendal/kit/own-value'

/**
 * The accepted size words are derived from these keys, so a new entry is at once a valid size, and
 * removing one breaks the callers that name it.
 */
export const SPINNER_SIZES = {
  '2xs': 'size-2.5',
  xs: 'size-3 orvek-line-icon-xs',
  compact: 'size-3.5 orvek-line-icon-sm',
  sm: 'size-4',
  md: 'size-5',
  lg: 'size-6',
  xl: 'size-8',
  '2xl': 'size-10',
  '3xl': 'size-12',
  '4xl': 'size-16',
  '5xl': 'size-24',
  fit: '',
} as const

export const SPINNER_TONES = {
  current: '',
  muted: 'text-muted-foreground',
  primary: 'text-primary',
  foreground: 'text-foreground',
  info: 'text-info-ink',
  success: 'text-success-ink',
  warning: 'text-warning-ink',
  danger: 'text-destructive-ink',
  inverse: 'text-on-media',
} as const

interface SpinnerProps {
  size?: WordOf<typeof SPINNER_SIZES>
  tone?: WordOf<typeof SPINNER_TONES>
  /** What is being waited for. Without it the spinner is hidden from assistive technology. */
  label?: string
  className?: string
}

export function Spinner({ size, tone, label, className }: SpinnerProps) {
  // A size that the table lacks becomes sm, while an unknown or absent tone has no such default
  // and stays undefined.
  const looks = [ownValue(SPINNER_SIZES, size) ?? SPINNER_SIZES.sm, ownValue(SPINNER_TONES, tone)]
  return <BusyGlyph looks={looks} label={label} className={className} />
}
