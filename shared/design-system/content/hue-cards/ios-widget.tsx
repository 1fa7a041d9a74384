/*
 * Draws a tile with its icon and badge at the top and its texts at the bottom, tinted by the tone
 * that hueTone finds for the colour. PressableCard makes it a link for a non-empty path, a button
 * when there is only an onClick, and otherwise a plain box. Title and description are each cut
 * after two lines.
 */
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'
import { hueTone } from './hue-tone'
import { type CardTexts, PressableCard, type PressableCardProps, sizedIcon } from './pressable-card'

export interface IosWidgetProps
  extends Pick<CardTexts, 'title' | 'description'>,
    Pick<PressableCardProps, 'path' | 'onClick' | 'className'> {
  /**
   * A component without a size of its own is drawn at 32 pixels; an HTML element keeps the size it
   * has.
   */
  icon?: ReactNode
  color?: string
  badge?: ReactNode
}

/** A tile like those of a phone's home screen. It fills its cell of the grid. */
export function IosWidget({ title, description, icon, color, path, badge, className, onClick }: IosWidgetProps) {
  return (
    <PressableCard
      {...{ path, onClick }}
      data-tone={hueTone(color)}
      className={cn(
        'orvek-hue-squircle focus-ring mb-0 flex size-full min-w-0 flex-col items-start justify-between gap-3 rounded-[20px] p-4 text-start active:brightness-90',
        className,
      )}
    >
      <span className="flex w-full items-start justify-between gap-2">
        {sizedIcon(icon, 32)}
        {isGiven(badge) && (
          <span className="rounded-full bg-background px-2 text-footnote text-foreground">{badge}</span>
        )}
      </span>
      <span className="w-full">
        <span className="wrap-anywhere line-clamp-2 font-semibold text-sm">{title}</span>
        {isGiven(description) && <span className="wrap-anywhere line-clamp-2 text-footnote">{description}</span>}
      </span>
    </PressableCard>
  )
}
