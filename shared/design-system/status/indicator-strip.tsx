/*
 * Turns a list of yes-or-no items into a row of marks, and offers the wording of a single item as
 * plain text. The marks take their words from that same function, so text shown elsewhere can
 * match them.
 */
import { cn } from '@quendal/design-system/cn'
import { OnOffMark, type OnOffMarkProps, onOffMarkWords } from '@quendal/design-system/settings'
import type { ComponentProps } from 'react'

interface Indicator extends Pick<OnOffMarkProps, 'icon' | 'tone' | 'soft'> {
  readonly id: string
  readonly on: boolean
  readonly label: string
}

export const indicatorText = ({ on, label }: Pick<Indicator, 'on' | 'label'>): string => onOffMarkWords({ on, label })

interface IndicatorStripProps extends Omit<ComponentProps<'span'>, 'children'> {
  items: readonly Indicator[]
}

/** A row of small marks, each for a yes or a no. */
export function IndicatorStrip({ items, role = 'list', className, ...props }: IndicatorStripProps) {
  // An item without a tone gets "warning". The remaining props are spread last and can replace
  // data-slot, while role and className are taken out beforehand, so a caller's classes are
  // merged.
  return (
    <span
      data-slot="indicator-strip"
      role={role}
      className={cn('inline-flex flex-nowrap items-center gap-1', className)}
      {...props}
    >
      {items.map((item) => (
        <OnOffMark
          key={item.id}
          role="listitem"
          data-indicator={item.id}
          data-on={String(item.on)}
          {...{ on: item.on, label: item.label, icon: item.icon, soft: item.soft, tone: item.tone ?? 'warning' }}
          onWords={indicatorText(item)}
          offWords={indicatorText(item)}
        />
      ))}
    </span>
  )
}
