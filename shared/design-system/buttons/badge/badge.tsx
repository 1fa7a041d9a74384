import { joinTextRuns, plainTextOf } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { ComponentProps } from 'react'
import { type BadgeLook, badgeVariants } from './badge-variants'
import { useFullTextAttribute } from './native-title-scope'

export interface BadgeProps extends ComponentProps<'span'>, BadgeLook {}

/** A short label of a state, a kind or a count, styled by utility classes. */
export function Badge({
  variant,
  size,
  width,
  clamp,
  current,
  pressable,
  mono,
  weight,
  textCase,
  title,
  className,
  children,
  ...props
}: BadgeProps) {
  const fullText = useFullTextAttribute(plainTextOf(children))
  return (
    <span
      data-slot="badge"
      data-size={size === 'default' ? undefined : size}
      className={cn(
        badgeVariants({ variant, size, width, clamp, current, pressable, mono, weight, textCase }),
        className,
      )}
      // The contrast check of apps would mend the colours of a badge whose row is just pointed at, and leave them so.
      {...(className === undefined && { 'data-applet-contrast-skip': '' })}
      {...(title === undefined ? fullText : { title })}
      {...props}
    >
      {joinTextRuns(children, { 'data-slot': 'badge-text', className: 'min-w-0 truncate' })}
    </span>
  )
}

/** Shows the badges that fit on one line; the others wrap out of sight. */
export function BadgeRow({ className, children, ...props }: ComponentProps<'div'>) {
  return (
    <div
      data-slot="badge-row"
      className={cn(
        'flex h-6 min-w-0 flex-wrap items-center gap-x-1.5 gap-y-6 overflow-hidden py-0.5 *:shrink-0',
        className,
      )}
      {...props}
    >
      {/* Holds the first line, so that even a first badge that is too wide wraps instead of being cut. */}
      <span data-slot="badge-row-anchor" aria-hidden className="-me-1.5 h-5 w-0 self-stretch" />
      {children}
    </div>
  )
}
