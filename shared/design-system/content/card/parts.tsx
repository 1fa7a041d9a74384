import { flag, type Word, type WordOf } from '@quendal/design-system/attributes'
import { isGiven, joinTextRuns } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentProps, ReactNode } from 'react'
import { cardSizeLook, useCardSize } from './card-size'
import { GAPS, PADDINGS, STACKS, TEXT_SIZES, WIDE_PADDINGS } from './spacing'

const usePartPadding = () => cardSizeLook(useCardSize()).padding

const HEADER_STACKS = { none: 'space-y-0', xs: STACKS.xs, sm: STACKS.sm }
const HEADER_BOTTOMS = { tight: 'pb-2', snug: 'pb-3' }
const HEADER_INSETS = { compact: 'px-3 py-2', roomy: 'px-5 py-4' }

interface CardHeaderProps extends ComponentProps<'div'> {
  stack?: WordOf<typeof HEADER_STACKS>
  layoutGap?: WordOf<typeof GAPS>
  bottom?: WordOf<typeof HEADER_BOTTOMS>
  divided?: boolean
  inset?: WordOf<typeof HEADER_INSETS>
  /** Keeps the corner free for an action. */
  reserveEnd?: 'actions'
}

export function CardHeader({
  stack,
  layoutGap,
  bottom,
  divided,
  inset,
  reserveEnd,
  className,
  ...props
}: CardHeaderProps) {
  return (
    <div
      data-slot="card-header"
      data-bottom={bottom}
      className={cn(
        'flex flex-col rounded-t-[inherit]',
        ownValue(HEADER_STACKS, stack) ?? 'space-y-1.5',
        ownValue(GAPS, layoutGap),
        usePartPadding(),
        ownValue(HEADER_BOTTOMS, bottom),
        divided && 'border-b',
        ownValue(HEADER_INSETS, inset),
        reserveEnd === 'actions' && 'pe-16',
        className,
      )}
      {...props}
    />
  )
}

const TITLE_SIZES = { sm: 'text-sm', md: 'text-base', lg: 'text-lg', xl: 'text-xl', '2xl': 'text-2xl' }
const TITLE_TONES = { warning: 'text-warning-ink', destructive: 'text-destructive-ink', muted: 'text-muted-foreground' }

interface CardTitleProps extends ComponentProps<'h3'> {
  size?: WordOf<typeof TITLE_SIZES>
  weight?: Word<'medium'>
  tone?: WordOf<typeof TITLE_TONES>
  icon?: ReactNode
  row?: boolean
}

export function CardTitle({ size, weight, tone, icon, row, className, children, ...props }: CardTitleProps) {
  const inRow = row || isGiven(icon)
  return (
    <h3
      data-slot="card-title"
      data-size={size}
      data-title-icon={flag(isGiven(icon))}
      className={cn(
        ownValue(TITLE_SIZES, size),
        weight === 'medium' ? 'font-medium' : 'font-semibold',
        'leading-tight tracking-tight',
        ownValue(TITLE_TONES, tone),
        inRow && 'flex items-center gap-2 [:where(&)>svg]:size-4 [&>svg]:shrink-0',
        className,
      )}
      {...props}
    >
      {icon}
      {inRow ? joinTextRuns(children, { className: 'min-w-0' }) : children}
    </h3>
  )
}

export function CardDescription({ size, className, ...props }: ComponentProps<'p'> & { size?: Word<'xs'> }) {
  return (
    <p
      data-slot="card-description"
      className={cn('text-muted-foreground', size === 'xs' ? 'text-xs' : 'text-sm', className)}
      {...props}
    />
  )
}

export function CardAction({ className, ...props }: ComponentProps<'div'>) {
  return <div data-slot="card-action" className={cn('ms-auto self-start', className)} {...props} />
}

const CONTENT_PADDINGS = { ...PADDINGS, empty: 'py-12' }
const CONTENT_TOPS = { none: 'pt-0', sm: 'pt-2', md: 'pt-4', lg: 'pt-6' }
const CONTENT_GAPS = { ...GAPS, xl: 'gap-6' }

interface CardContentProps extends ComponentProps<'div'> {
  padding?: 'default' | WordOf<typeof CONTENT_PADDINGS>
  widePadding?: WordOf<typeof WIDE_PADDINGS>
  shrink?: boolean
  fill?: boolean
  /** A line above. */
  ruled?: boolean
  /** Lines between the children. */
  rows?: boolean
  top?: WordOf<typeof CONTENT_TOPS>
  /** Between stacked children. */
  gap?: WordOf<typeof STACKS>
  /** Between the children of a row or a grid. */
  layoutGap?: WordOf<typeof CONTENT_GAPS>
  muted?: boolean
  textSize?: WordOf<typeof TEXT_SIZES>
}

export function CardContent({
  padding,
  widePadding,
  shrink,
  fill,
  ruled,
  rows,
  top,
  gap,
  layoutGap,
  muted,
  textSize,
  className,
  ...props
}: CardContentProps) {
  const partPadding = usePartPadding()
  return (
    <div
      data-slot="card-content"
      data-gap={gap}
      className={cn(
        ownValue(CONTENT_PADDINGS, padding) ?? [partPadding, 'pt-0'],
        ownValue(WIDE_PADDINGS, widePadding),
        shrink && 'min-h-0',
        fill && 'h-full',
        ruled && 'border-t',
        rows && 'divide-y',
        ownValue(CONTENT_TOPS, top),
        ownValue(STACKS, gap),
        ownValue(CONTENT_GAPS, layoutGap),
        muted && 'text-muted-foreground',
        ownValue(TEXT_SIZES, textSize),
        className,
      )}
      {...props}
    />
  )
}

interface CardFooterProps extends ComponentProps<'div'> {
  divided?: boolean
  gap?: WordOf<typeof GAPS>
  muted?: boolean
}

export function CardFooter({ divided, gap, muted, className, ...props }: CardFooterProps) {
  return (
    <div
      data-slot="card-footer"
      className={cn(
        'flex flex-wrap items-center rounded-b-[inherit]',
        usePartPadding(),
        divided ? 'border-t pt-4' : 'pt-0',
        ownValue(GAPS, gap),
        muted && 'text-muted-foreground',
        className,
      )}
      {...props}
    />
  )
}
