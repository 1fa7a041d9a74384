/*
 * Draws an icon whose colour tells on from off, and puts the same state into words for the
 * accessible name and the tooltip. The icon itself is hidden from assistive technology, so the
 * words are the only thing read.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { drawIcon, type IconSource } from '@quendal/design-system/draw-icon'
import { CheckGlyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentProps } from 'react'

/**
 * The keys are also the allowed values of the tone prop, so a new entry here widens the type.
 */
const TONES = {
  danger: 'text-destructive',
  warning: 'text-warning',
  info: 'text-info',
  success: 'text-success',
  neutral: 'text-foreground',
}

interface MarkWords {
  on: boolean
  label: string
  onWords?: string
  offWords?: string
}

/**
 * With the label "Public" and no words of its own, on gives "Public: Yes" and off "Public: No".
 * Given words replace the whole text, label included.
 */
export function onOffMarkWords({ on, label, onWords, offWords }: MarkWords): string {
  return on ? (onWords ?? `${label}: Yes`) : (offWords ?? `${label}: No`)
}

export interface OnOffMarkProps extends MarkWords, Omit<ComponentProps<'span'>, 'children'> {
  icon?: IconSource
  tone?: WordOf<typeof TONES>
  soft?: boolean
}

/** A small mark for a yes or a no, which it also says in words. */
export function OnOffMark({
  on,
  label,
  onWords,
  offWords,
  icon = CheckGlyph,
  tone,
  soft,
  title,
  role = 'img',
  className,
  ...props
}: OnOffMarkProps) {
  const words = onOffMarkWords({ on, label, onWords, offWords })
  // Soft wins over any tone, and without a tone it is neutral. Off ignores both.
  const onColor = soft ? 'text-muted-foreground' : (ownValue(TONES, tone) ?? TONES.neutral)
  return (
    <span
      {...{ role, 'aria-label': words }}
      title={title ?? words}
      data-orvek-control="on-off-mark"
      data-state={on ? 'on' : 'off'}
      className={cn('inline-flex size-3.5 shrink-0 align-middle', on ? onColor : 'text-disabled-foreground', className)}
      {...props}
    >
      <span aria-hidden className="contents *:size-3.5">
        {drawIcon(icon)}
      </span>
    </span>
  )
}
