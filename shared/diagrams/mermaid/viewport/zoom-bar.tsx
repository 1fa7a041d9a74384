import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { SimpleTooltip } from '@quendal/design-system/tooltip'
import { MinusGlyph, PlusGlyph, TargetGlyph } from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'

interface ZoomBarProps {
  readonly zoom: number
  /** Over the drawing, however narrow its place is. */
  readonly floats: boolean
  onZoomOut(): void
  onZoomIn(): void
  onFit(): void
}

interface ZoomButtonProps {
  readonly label: string
  readonly tooltip?: string
  readonly icon: ReactNode
  onPress(): void
}

const ZoomButton = ({ label, tooltip = label, icon, onPress }: ZoomButtonProps) => (
  <SimpleTooltip text={tooltip}>
    <Button variant="quiet" placement="toolbar" icon={icon} aria-label={label} takesEveryPress onClick={onPress} />
  </SimpleTooltip>
)

const FLOATING = 'absolute right-2 bottom-2'
const FLOATING_WHERE_WIDE =
  'ml-auto sm:absolute sm:right-2 sm:bottom-2 sm:opacity-70 sm:focus-within:opacity-100 sm:group-hover/diagram:opacity-100'

/** Outside of the frame, whose presses and double clicks mean the drawing. */
export const ZoomBar = ({ zoom, floats, onZoomOut, onZoomIn, onFit }: ZoomBarProps) => (
  // biome-ignore lint/a11y/useSemanticElements: the buttons are no form's fields.
  <div
    role="group"
    aria-label="Zoom"
    data-zoom-bar=""
    className={cn(
      'flex w-max items-center gap-0.5 rounded-lg border bg-card p-0.5 shadow-sm transition-opacity',
      floats ? FLOATING : FLOATING_WHERE_WIDE,
    )}
  >
    <ZoomButton label="Zoom out" icon={<MinusGlyph size={16} />} onPress={onZoomOut} />
    <span className="min-w-11 text-center text-footnote tabular-nums">{Math.round(zoom * 100)}%</span>
    <ZoomButton label="Zoom in" icon={<PlusGlyph size={16} />} onPress={onZoomIn} />
    <span aria-hidden className="mx-0.5 h-4 w-px bg-border" />
    <ZoomButton
      label="Fit to view"
      tooltip="Fit to view (double-click)"
      icon={<TargetGlyph size={16} />}
      onPress={onFit}
    />
  </div>
)
