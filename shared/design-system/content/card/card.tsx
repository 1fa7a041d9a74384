import { flag, type Word, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { TEXTURED_CLASS } from '@quendal/design-system/layers/surfaces'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentProps } from 'react'
import { type CardSize, CardSizeContext, cardSizeLook } from './card-size'
import { GAPS, PADDINGS, STACKS, TEXT_SIZES, WIDE_PADDINGS } from './spacing'

export const CARD_SELECTED_CLASS = 'border-primary ring-2 ring-primary/20'

const INTERACTIVE =
  'transition-colors focus-within:border-primary/45 hover:border-primary/45 hover:bg-accent/25 motion-reduce:transition-none'

const WIDTHS = { md: 'max-w-md', lg: 'max-w-lg', '2xl': 'max-w-2xl', '3xl': 'max-w-3xl', '4xl': 'max-w-4xl' }
const CARD_PADDINGS = { ...PADDINGS, '2xl': 'p-10', '3xl': 'p-12' }
const HEIGHTS = { panel: 'h-128', pane: 'h-112 lg:h-full' }
const SHADOWS = { none: 'shadow-none', sm: 'shadow-xs', lg: 'shadow-lg', '2xl': 'shadow-2xl' }

const TONES = {
  primary: 'border-primary/40',
  success: 'border-success/40',
  warning: 'border-warning/30 bg-warning/5',
  destructive: 'border-destructive/30 bg-destructive/5',
  info: 'border-info/30 bg-info/5',
}

const SURFACES = {
  muted: 'bg-muted',
  none: 'rounded-none border-0 bg-transparent shadow-none',
  faint: 'bg-muted/30',
  background: 'bg-background',
  'info-gradient':
    'bg-linear-to-br from-info to-brand-secondary text-info-foreground **:data-[slot=card-description]:text-inherit',
}

export interface CardProps extends ComponentProps<'div'> {
  size?: CardSize
  width?: WordOf<typeof WIDTHS>
  padding?: WordOf<typeof CARD_PADDINGS>
  widePadding?: WordOf<typeof WIDE_PADDINGS>
  gap?: WordOf<typeof GAPS>
  stack?: WordOf<typeof STACKS>
  height?: WordOf<typeof HEIGHTS>
  tone?: WordOf<typeof TONES>
  shadow?: WordOf<typeof SHADOWS>
  radius?: Word<'2xl'>
  surface?: WordOf<typeof SURFACES>
  textSize?: WordOf<typeof TEXT_SIZES>
  ink?: Word<'destructive'>
  shrink?: boolean
  hug?: boolean
  fill?: boolean
  dashed?: boolean
  muted?: boolean
  textured?: boolean
  borderless?: boolean
  interactive?: boolean
  selected?: boolean
}

export function Card({
  size = 'md',
  width,
  padding,
  widePadding,
  gap,
  stack,
  height,
  tone,
  shadow,
  radius,
  surface,
  textSize,
  ink,
  shrink,
  hug,
  fill,
  dashed,
  muted,
  textured,
  borderless,
  interactive,
  selected,
  className,
  ...props
}: CardProps) {
  return (
    <CardSizeContext value={size}>
      <div
        data-slot="card"
        data-size={size}
        data-interactive={flag(interactive)}
        data-selected={flag(selected)}
        data-tone={tone}
        className={cn(
          'wrap-break-word min-w-0',
          cardSizeLook(size).frame,
          ownValue(WIDTHS, width),
          ownValue(CARD_PADDINGS, padding),
          ownValue(WIDE_PADDINGS, widePadding),
          shrink && 'min-h-0',
          ink === 'destructive' && 'text-destructive-ink',
          hug && 'h-fit',
          ownValue(HEIGHTS, height),
          ownValue(GAPS, gap),
          ownValue(TONES, tone),
          dashed && 'border-dashed',
          muted && 'text-muted-foreground',
          fill && 'h-full',
          radius === '2xl' && 'rounded-2xl',
          ownValue(SHADOWS, shadow),
          textured && TEXTURED_CLASS,
          borderless && 'border-0',
          ownValue(STACKS, stack),
          ownValue(TEXT_SIZES, textSize),
          ownValue(SURFACES, surface),
          interactive && INTERACTIVE,
          selected && CARD_SELECTED_CLASS,
          className,
        )}
        {...props}
      />
    </CardSizeContext>
  )
}
