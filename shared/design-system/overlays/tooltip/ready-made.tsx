/*
 * Assembles the root, trigger and content parts into ready-made tooltips for plain text, for
 * styled text and for labels. The caller's element becomes the trigger itself through asChild, so
 * it must be a single element that accepts the trigger's props.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import type { ReactNode } from 'react'
import { TooltipContent, type TooltipContentProps } from './content'
import { TOOLTIP_OPEN_DELAY_MS } from './provider'
import { Tooltip } from './root'
import { TooltipTrigger } from './trigger'

const VARIANTS = {
  default: '',
  error: 'border-transparent bg-destructive text-destructive-foreground',
  warning: 'border-transparent bg-warning text-warning-foreground',
  success: 'border-transparent bg-success text-success-foreground',
}

interface SimpleTooltipProps {
  /** The trigger: one element. */
  children: ReactNode
  text?: ReactNode
  agentHint?: string | false
}

export function SimpleTooltip({ children, text, agentHint }: SimpleTooltipProps) {
  // With nothing to say the children stand alone. Gaining or losing the text changes the tree
  // around them, so React mounts them anew and their state is lost.
  if (!isGiven(text)) return children
  return (
    <Tooltip agentHint={agentHint}>
      <TooltipTrigger asChild>{children}</TooltipTrigger>
      <TooltipContent>
        <p>{text}</p>
      </TooltipContent>
    </Tooltip>
  )
}

export interface AdvancedTooltipProps
  extends SimpleTooltipProps,
    Pick<TooltipContentProps, 'side' | 'align' | 'sideOffset'> {
  delayDuration?: number
  /** For the trigger. */
  className?: string
  contentClassName?: string
  disabled?: boolean
  variant?: WordOf<typeof VARIANTS>
}

/**
 * A given side is insisted on as far as it fits, while top is a mere preference that the page may
 * overrule.
 */
export function AdvancedTooltip(props: AdvancedTooltipProps) {
  const { children, text, side, align = 'center', sideOffset, delayDuration = TOOLTIP_OPEN_DELAY_MS } = props
  // The trigger goes as well here, and className with it, since that belongs to the trigger.
  if (!isGiven(text) || props.disabled) return children
  return (
    <Tooltip delayDuration={delayDuration} agentHint={props.agentHint}>
      <TooltipTrigger asChild className={props.className}>
        {children}
      </TooltipTrigger>
      <TooltipContent
        {...(side ? { side } : { fallbackSide: 'top' })}
        align={align}
        sideOffset={sideOffset}
        className={cn('rounded-lg px-3 py-1.5 text-callout', ownValue(VARIANTS, props.variant), props.contentClassName)}
      >
        <p className="whitespace-pre-line">{text}</p>
      </TooltipContent>
    </Tooltip>
  )
}

interface LabelTooltipProps extends Pick<TooltipContentProps, 'side'> {
  /** The trigger: one element, which shows only a picture and has this label as its name. */
  children: ReactNode
  label: string
  shortcut?: string
}

/**
 * The shortcut's span is no inline tag to the hint reader, so Save with Ctrl+S reads as "Save
 * Ctrl+S" to agents, not run together.
 */
export function LabelTooltip({ children, label, shortcut, side }: LabelTooltipProps) {
  return (
    <Tooltip>
      <TooltipTrigger asChild>{children}</TooltipTrigger>
      <TooltipContent side={side} align="center">
        {label}
        {shortcut && <span className="ms-2 opacity-70">{shortcut}</span>}
      </TooltipContent>
    </Tooltip>
  )
}
