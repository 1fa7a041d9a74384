/*
 * Wraps one control in a tooltip with a text and, where given, a shortcut after it.
 */
import { Tooltip, TooltipContent, TooltipTrigger } from '@quendal/design-system/tooltip'
import type { ComponentProps, ReactElement } from 'react'

export function KitTooltipContent({ fallbackSide = 'bottom', ...props }: ComponentProps<typeof TooltipContent>) {
  return <TooltipContent fallbackSide={fallbackSide} {...props} />
}

export interface KitTooltipProps {
  text: string
  shortcut?: string
  children: ReactElement
}

/**
 * `asChild` makes the child itself the trigger, so `children` must be a single element that
 * accepts the trigger's props and reference.
 */
export function KitTooltip({ text, shortcut, children }: KitTooltipProps) {
  return (
    <Tooltip>
      <TooltipTrigger asChild>{children}</TooltipTrigger>
      <KitTooltipContent>
        {text}
        {shortcut && <span className="ml-2 text-label-secondary">{shortcut}</span>}
      </KitTooltipContent>
    </Tooltip>
  )
}
