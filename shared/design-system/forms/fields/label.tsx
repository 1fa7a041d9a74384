/*
 * Draws the Radix label with classes chosen by word from the tables below. Weight and tone fall
 * back to medium and the foreground colour when the word is missing or unknown; the other props go
 * to the primitive as they are.
 */
import type { Word, WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import { Label as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

/**
 * Gaps part things side by side, stacks part things one below another.
 */
export const LABEL_GAPS = { xs: 'gap-1', sm: 'gap-1.5', md: 'gap-2' } as const
export const LABEL_STACKS = { xs: 'space-y-1', sm: 'space-y-1.5' } as const
/**
 * `form` sets a width only from the `sm` breakpoint up; below it the content decides.
 */
export const LABEL_WIDTHS = { xs: 'w-10', sm: 'w-12', md: 'w-14', lg: 'w-16', xl: 'w-20', form: 'sm:w-48' } as const

const WEIGHTS = { semibold: 'font-semibold', normal: 'font-normal' }
const TONES = { muted: 'text-muted-foreground', warning: 'text-warning-ink', destructive: 'text-destructive-ink' }

export interface LabelProps extends ComponentProps<typeof Primitive.Root> {
  size?: Word<'sm'>
  weight?: WordOf<typeof WEIGHTS>
  tone?: WordOf<typeof TONES>
  mono?: boolean
  caps?: boolean
  gap?: WordOf<typeof LABEL_GAPS>
  stack?: WordOf<typeof LABEL_STACKS>
  width?: WordOf<typeof LABEL_WIDTHS>
}

/**
 * The display class depends on the prop being given, the measure on the table knowing the word: an
 * unknown `gap` still makes a row, but one without space between its parts.
 */
export function Label({ size, weight, tone, mono, caps, gap, stack, width, className, ...props }: LabelProps) {
  return (
    <Primitive.Root
      data-size={size}
      data-tone={tone}
      className={cn(
        'wrap-anywhere peer-disabled:cursor-not-allowed peer-disabled:text-disabled-foreground',
        size === 'sm' ? 'text-xs' : 'text-sm leading-tight',
        ownValue(WEIGHTS, weight) ?? 'font-medium',
        ownValue(TONES, tone) ?? 'text-foreground',
        mono && 'font-mono',
        caps && 'uppercase tracking-wider',
        // A label is inline by nature, where none of the three would show.
        width && ['inline-block shrink-0', ownValue(LABEL_WIDTHS, width)],
        stack && ['block', ownValue(LABEL_STACKS, stack)],
        gap && ['inline-flex items-center', ownValue(LABEL_GAPS, gap)],
        className,
      )}
      {...props}
    />
  )
}
Label.displayName = Primitive.Root.displayName
