import { expectKeyboardFocus } from '@quendal/design-system/input-mode/keyboard-focus'
import {
  Tooltip,
  TooltipContent,
  type TooltipContentProps,
  TooltipProvider,
  TooltipTrigger,
} from '@quendal/design-system/tooltip'
import { type ReactElement, type ReactNode, useEffect, useRef } from 'react'

export interface DeferredTooltipBodyProps extends Pick<TooltipContentProps, 'side' | 'align' | 'agentHint'> {
  trigger: ReactElement
  content: ReactNode
  delayDuration?: number
  /** The trigger had the keyboard before the body was loaded: it gets it again, as if by Tab. */
  focusOnMount?: boolean
  openOnMount?: boolean
}

export function DeferredTooltipBody(props: DeferredTooltipBodyProps) {
  const { trigger, content, side, align, delayDuration, focusOnMount, openOnMount = false, agentHint } = props
  const triggerRef = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    if (!focusOnMount) return
    expectKeyboardFocus()
    triggerRef.current?.focus()
  }, [focusOnMount])

  const tooltip = (
    <Tooltip defaultOpen={openOnMount} agentHint={agentHint}>
      <TooltipTrigger asChild ref={triggerRef}>
        {trigger}
      </TooltipTrigger>
      <TooltipContent side={side} align={align}>
        {content}
      </TooltipContent>
    </Tooltip>
  )
  return delayDuration === undefined ? (
    tooltip
  ) : (
    <TooltipProvider delayDuration={delayDuration}>{tooltip}</TooltipProvider>
  )
}
