/*
 * Draws a control button around an icon and, when a tooltip is given, makes that button the
 * tooltip's trigger. The icon button's variant is first mapped to the control button's own. The
 * tooltip serves twice: as the hint that appears, and as a source for the accessible name.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { MOTION_SPIN } from '@quendal/design-system/press'
import { agentHintText, Tooltip, TooltipContent, TooltipTrigger } from '@quendal/design-system/tooltip'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentType, ReactNode } from 'react'

/** The control button's variant for each of the icon button's. */
const ICON_BUTTON_VARIANTS = {
  ghost: 'quiet',
  outline: 'outline',
  secondary: 'outline',
  default: 'primary',
  destructive: 'danger',
  link: 'link',
} as const

export interface IconButtonProps extends Omit<ButtonProps, 'icon' | 'variant'> {
  icon: ComponentType<{ className?: string }>
  /** It also names the button, unless `aria-label` does. */
  tooltip?: ReactNode
  variant?: WordOf<typeof ICON_BUTTON_VARIANTS>
  spinning?: boolean
  /**
   * Left out, the tooltip gets `bottom` as its fallback side instead of a fixed side.
   */
  tooltipSide?: 'top' | 'right' | 'bottom' | 'left'
  tooltipAlign?: 'start' | 'center' | 'end'
  tooltipOffset?: number
}

export function IconButton({
  icon: Icon,
  tooltip,
  variant = 'ghost',
  spinning = false,
  tooltipSide,
  tooltipAlign = 'center',
  tooltipOffset = 5,
  'aria-label': name,
  ...props
}: IconButtonProps) {
  // An empty name counts as none: `aria-label` comes first, then the tooltip's text, then
  // "Action", so a button whose tooltip yields no text still has a name.
  const button = (
    <Button
      variant={ownValue(ICON_BUTTON_VARIANTS, variant)}
      icon={<Icon className={spinning ? MOTION_SPIN : undefined} />}
      aria-label={name || agentHintText(tooltip) || 'Action'}
      {...props}
    />
  )
  if (!isGiven(tooltip)) return button
  return (
    <Tooltip>
      <TooltipTrigger asChild>{button}</TooltipTrigger>
      <TooltipContent
        {...(tooltipSide ? { side: tooltipSide } : { fallbackSide: 'bottom' })}
        align={tooltipAlign}
        sideOffset={tooltipOffset}
      >
        {tooltip}
      </TooltipContent>
    </Tooltip>
  )
}
