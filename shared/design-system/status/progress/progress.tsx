/*
 * Draws a bar on the Radix primitive, with an indicator as wide as its track that is shifted left
 * by the share still to come. The value is first brought into the range from 0 to max, and null,
 * undefined or NaN makes the bar indeterminate. Tone and track words that the tables lack fall
 * back to the defaults.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import { Progress as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

const TONES = {
  default: 'bg-primary',
  success: 'bg-success',
  warning: 'bg-warning',
  destructive: 'bg-destructive',
  red: 'bg-system-red',
  orange: 'bg-system-orange',
  amber: 'bg-[hsl(var(--orvek-chip-amber))]',
}
const TRACKS = { tint: 'bg-primary/20', neutral: 'empty-track' }

export interface ProgressProps extends ComponentProps<typeof Primitive.Root> {
  tone?: WordOf<typeof TONES>
  track?: WordOf<typeof TRACKS>
  indicatorClassName?: string
}

/** How far something has come; without a value, that it is under way. */
export function Progress({ tone, track, value, max = 100, indicatorClassName, className, ...props }: ProgressProps) {
  // The primitive refuses a value outside its range, and says so in the console.
  const within = value == null || Number.isNaN(value) ? null : Math.min(max, Math.max(0, value))
  // The shift is the percentage done minus 100: a value of 30 with a max of 120 gives 25 - 100 =
  // -75%, so a quarter of the track is filled. A value of 150 with a max of 100 is cut to 100 and
  // gives 0%, a full bar.
  return (
    <Primitive.Root
      data-slot="progress"
      value={within}
      max={max}
      className={cn(
        'relative h-2 w-full overflow-hidden rounded-full',
        ownValue(TRACKS, track) ?? TRACKS.tint,
        className,
      )}
      {...props}
    >
      <Primitive.Indicator
        data-slot="progress-indicator"
        className={cn(
          'size-full rounded-full transition-transform motion-reduce:transition-none',
          within === null && 'orvek-progress-indeterminate',
          ownValue(TONES, tone) ?? TONES.default,
          indicatorClassName,
        )}
        style={within === null ? undefined : { translate: `${(within / max) * 100 - 100}%` }}
      />
    </Primitive.Root>
  )
}
Progress.displayName = 'Progress'
