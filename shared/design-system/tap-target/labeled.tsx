import type { ReactNode } from 'react'
import { DeferredTapTooltip, type TapTooltipSettings } from './tooltip'

export interface TapTargetLabeledProps {
  label: string
  hideLabel?: boolean
  toolTipSide?: TapTooltipSettings['tooltipSide']
  /** The control. */
  children: ReactNode
}

/** A control with a small caption under it, and the caption's whole text in a tooltip. */
export function TapTargetLabeled({
  label,
  hideLabel = false,
  toolTipSide = 'bottom',
  children,
}: TapTargetLabeledProps) {
  return (
    <DeferredTapTooltip
      delayDuration={200}
      side={toolTipSide}
      content={<span className="wrap-anywhere block max-w-70 font-mono text-xs">{label}</span>}
    >
      <div className="flex shrink-0 flex-col items-center">
        {children}
        {!hideLabel && (
          <span className="max-w-13 truncate text-center text-caption-2 text-muted-foreground">{label}</span>
        )}
      </div>
    </DeferredTapTooltip>
  )
}
