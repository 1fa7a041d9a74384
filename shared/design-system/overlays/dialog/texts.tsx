/*
 * Renders a dialog's title and description through Radix's parts, which name and describe the
 * dialog for assistive technology. Both turn a few word props into classes and put the caller's
 * `className` after them. While mounted, the title also registers with the counter from
 * `CountTitleContext`, so whoever provides it knows whether a title is there.
 */
import { flag, knownWord, type Word, type WordOf } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { slotChildren } from '@quendal/design-system/slot-children'
import { sharedContext } from '@quendal/kit/shared-context'
import { Dialog as Primitive } from 'radix-ui'
import { type ComponentProps, type ReactNode, use } from 'react'
import { type CountPart, useCountedPart } from './mounted-count'

export const TITLE_SIZES = { sm: 'text-sm/5', md: 'text-base/5', lg: 'text-lg/5.5' }
export const TITLE_CLASS = 'wrap-anywhere font-semibold text-foreground'
/** On phones the text of headers is centred, which a row doesn't follow by itself. */
export const TITLE_ROW_CLASS = 'flex items-center gap-2 max-sm:justify-center [&>svg]:size-[1.1em] [&>svg]:shrink-0'
export const DESCRIPTION_CLASS = 'wrap-anywhere text-muted-foreground text-sm'

/**
 * Without a provider this is null and titles go uncounted. The provided function must keep its
 * identity between renders: a new one makes every title leave the count and join again.
 */
export const CountTitleContext = sharedContext<CountPart | null>('quendal.design-system.dialog-title-count', null)

interface DialogTitleProps extends ComponentProps<typeof Primitive.Title> {
  size?: WordOf<typeof TITLE_SIZES>
  icon?: ReactNode
  row?: boolean
  tone?: Word<'destructive'>
  capitalize?: boolean
}

export function DialogTitle({ size, icon, row, tone, capitalize, className, children, ...props }: DialogTitleProps) {
  useCountedPart(use(CountTitleContext))
  // `lg` is both the fallback and the unmarked size: `sm` gives `data-size="sm"`, while no size at
  // all leaves the attribute out.
  const knownSize = knownWord(TITLE_SIZES, size) ?? 'lg'
  // A given icon brings the row layout by itself, even without `row`.
  const hasIcon = isGiven(icon)
  return (
    <Primitive.Title
      data-slot="dialog-title"
      data-title-icon={flag(hasIcon)}
      data-size={knownSize === 'lg' ? undefined : knownSize}
      className={cn(
        TITLE_CLASS,
        TITLE_SIZES[knownSize],
        (row || hasIcon) && TITLE_ROW_CLASS,
        tone === 'destructive' && 'text-destructive-ink',
        capitalize && 'capitalize',
        className,
      )}
      {...props}
    >
      {slotChildren(props.asChild, children, { before: icon })}
    </Primitive.Title>
  )
}

interface DialogDescriptionProps extends ComponentProps<typeof Primitive.Description> {
  stack?: Word<'md'>
  /** Keeps room on phones, so that a text which changes moves nothing below it. */
  reserve?: Word<'two-lines'>
}

export function DialogDescription({ stack, reserve, className, ...props }: DialogDescriptionProps) {
  const classes = cn(
    DESCRIPTION_CLASS,
    stack === 'md' && 'space-y-3',
    reserve === 'two-lines' && 'max-sm:min-h-11',
    className,
  )
  return <Primitive.Description data-slot="dialog-description" className={classes} {...props} />
}
