/*
 * Wraps an element in a deferred tooltip when there is something to say, and otherwise hands it
 * back untouched. The words come from the tooltip setting or else the aria label, with the
 * shortcut's keys added after them.
 */
import { formatTapShortcut } from '@quendal/design-system/input-mode'
import type { ReactElement } from 'react'
import { DeferredTapTooltip, type DeferredTapTooltipProps } from './deferred-tap-tooltip'

export interface TapTooltipSettings {
  /** False switches the styled tooltip off. */
  tooltip?: string | false
  ariaLabel?: string
  disabled?: boolean
  tooltipSide?: DeferredTapTooltipProps['side']
  tooltipAlign?: DeferredTapTooltipProps['align']
  shortcut?: string
}

export function withTapTooltip(element: ReactElement, settings: TapTooltipSettings): ReactElement {
  const { tooltip, ariaLabel, disabled, tooltipSide, tooltipAlign = 'center', shortcut } = settings
  // With the label "Save", a missing or empty tooltip gives "Save", while false gives no text at
  // all.
  const text = tooltip !== false && (tooltip || ariaLabel)
  if (!text) return element
  const content = shortcut ? (
    <span className="orvek-tap-tooltip">
      {text}
      <kbd className="orvek-tap-kbd">{formatTapShortcut(shortcut)}</kbd>
    </span>
  ) : (
    text
  )
  // The hint gets the plain text, since content may be markup once there is a shortcut.
  return (
    <DeferredTapTooltip content={content} agentHint={text} side={tooltipSide} align={tooltipAlign}>
      {/* A disabled button hears nothing of the pointer; a span around it does. */}
      {disabled ? <span className="inline-flex shrink-0 align-middle">{element}</span> : element}
    </DeferredTapTooltip>
  )
}
