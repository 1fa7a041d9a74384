/*
 * Keeps a tooltip's open state and shares it, with the trigger and the agent hint, through
 * context. Openings asked for by Radix or through show() pass one gate, which refuses touch hosts
 * and gives way to a nested trigger; closing is not gated. The hint is read from the content's
 * props among the children, so it is there before any bubble mounts.
 */
import { isTouchHost } from '@quendal/design-system/input-mode/touch-host'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useOpenState } from '@quendal/design-system/layers/use-open-state'
import { Tooltip as Primitive } from 'radix-ui'
import { Children, Fragment, isValidElement, type ReactNode, use, useEffect, useMemo, useRef } from 'react'
import { agentHintText } from './agent-hint'
import { nearestTrigger } from './attributes'
import { TooltipContent, type TooltipContentProps } from './content'
import { TooltipProvider } from './provider'
import { HasProviderContext, TooltipRootContext, tooltips } from './state'
import { VirtualAnchorTooltip, type VirtualAnchorTooltipProps } from './virtual-anchor'

/** Radix's own: every open tooltip closes on it. */
const TOOLTIP_OPEN_EVENT = 'tooltip.open'
const FRAGMENT_DEPTH = 4

export interface TooltipProps extends Primitive.TooltipProps {
  /** Replaces the content's text as what agents read on the trigger; false gives none. */
  agentHint?: string | false
}

/**
 * Without a provider above, the tooltip brings its own, which leaves the page's plain titles
 * alone.
 */
export function Tooltip(props: TooltipProps | VirtualAnchorTooltipProps) {
  const hasProvider = use(HasProviderContext)
  if ('virtualAnchor' in props) return <VirtualAnchorTooltip {...props} />
  const root = <TriggeredTooltip {...props} />
  return hasProvider ? root : <TooltipProvider titleTooltips={false}>{root}</TooltipProvider>
}

/**
 * Looks through fragments only, up to four deep. Content wrapped in another element or component
 * is not found, and then only the root's own agentHint counts.
 */
function contentAmong(children: ReactNode, depth = 0): TooltipContentProps | undefined {
  for (const child of Children.toArray(children)) {
    if (!isValidElement<TooltipContentProps>(child)) continue
    if (child.type === TooltipContent) return child.props
    const inside = child.type === Fragment && depth < FRAGMENT_DEPTH && contentAmong(child.props.children, depth + 1)
    if (inside) return inside
  }
  return undefined
}

/** With the pointer on a trigger inside this one, that one's tooltip shows instead. */
function yieldsToNestedTrigger(trigger: Element | null): boolean {
  // Matches come in document order, so the last hovered element is the innermost.
  const nested = nearestTrigger([...document.querySelectorAll(':hover')].at(-1))
  if (!nested || nested === trigger || !trigger?.contains(nested)) return false
  // A nested tooltip that is already open needs no call, but the outer one yields all the same.
  if (nested.getAttribute('data-state') === 'closed') tooltips.shows.get(nested)?.()
  return true
}

function TriggeredTooltip({ open: given, defaultOpen, onOpenChange, agentHint, ...props }: TooltipProps) {
  const [wanted, setOpen] = useOpenState({ open: given, defaultOpen: defaultOpen && !isTouchHost(), onOpenChange })
  const open = wanted && !isTouchHost()
  const trigger = useRef<HTMLElement>(null)
  const latest = useLatestRef({ open, controlled: given !== undefined })

  const actions = useMemo(() => {
    const mayOpen = () => !isTouchHost() && !yieldsToNestedTrigger(trigger.current)
    return {
      change(next: boolean) {
        if (!next || mayOpen()) setOpen(next)
      },
      show() {
        if (latest.current.controlled || !mayOpen()) return
        // Sent before this tooltip opens, so that it closes the others and not this one.
        document.dispatchEvent(new CustomEvent(TOOLTIP_OPEN_EVENT))
        setOpen(true)
      },
      hide() {
        if (!latest.current.controlled && latest.current.open) setOpen(false)
      },
      dismiss: () => setOpen(false),
    }
  }, [latest, setOpen])

  useEffect(() => {
    if (!open) return
    // The cleanup also runs when an open tooltip unmounts, which keeps the count right.
    tooltips.openCount += 1
    return () => {
      tooltips.openCount -= 1
    }
  }, [open])

  const content = contentAmong(props.children)
  // A false on the root is not nullish, so it wins over the content's own hint.
  const hint = agentHintText(content?.children, agentHint ?? content?.agentHint)
  const root = useMemo(() => ({ open, hint, trigger, ...actions }), [open, hint, actions])
  return (
    <TooltipRootContext value={root}>
      <Primitive.Root {...props} open={open} onOpenChange={actions.change} />
    </TooltipRootContext>
  )
}
