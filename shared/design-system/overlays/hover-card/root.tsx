// Built on Radix's popover: its hover card takes every control inside out of the tab order.

import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { OverlayRoot } from '@quendal/design-system/layers/overlay-root'
import { type OpenStateProps, useOpenState } from '@quendal/design-system/layers/use-open-state'
import { sharedContext } from '@quendal/kit/shared-context'
import { Popover } from 'radix-ui'
import { type ReactNode, use, useEffect, useId, useMemo, useState } from 'react'
import { HoverIntent } from './hover-intent'

const HOVER_OPEN_DELAY_MS = 600
const HOVER_CLOSE_DELAY_MS = 300
const SHORTEST_OPEN_DELAY_MS = 500

interface HoverCardState {
  /** Its `setOpen` is what Escape and a press outside call. */
  readonly root: OverlayRoot
  readonly intent: HoverIntent
  readonly contentId: string
}

const HoverCardContext = sharedContext<HoverCardState | null>('@quendal/design-system/hover-card', null)

export function useHoverCard(): HoverCardState {
  const state = use(HoverCardContext)
  if (!state) throw new Error('The parts of a hover card must stand inside a `HoverCard`.')
  return state
}

interface HoverCardRootProps {
  /** What pointer and keyboard last asked for. */
  wished: boolean
  onWish(open: boolean): void
  /** Whether it shows, which an owner may decide against the wish. */
  open: boolean
  /** The person closed it outright. */
  onDismiss?(): void
  openDelay?: number
  closeDelay?: number
  children?: ReactNode
}

export function HoverCardRoot(props: HoverCardRootProps) {
  const { open, wished, onWish, onDismiss, openDelay = HOVER_OPEN_DELAY_MS, closeDelay = HOVER_CLOSE_DELAY_MS } = props
  const wish = (next: boolean) => next !== wished && onWish(next)
  const owner = useLatestRef({ openDelay, closeDelay, wish, onDismiss })
  const [intent] = useState(() => new HoverIntent(() => owner.current))
  useEffect(() => intent.callOff, [intent])

  const contentId = useId()
  const state = useMemo(() => {
    function dismiss() {
      intent.callOff()
      owner.current.wish(false)
      owner.current.onDismiss?.()
    }
    return { root: { open, setOpen: dismiss }, intent, contentId }
  }, [open, intent, owner, contentId])

  return (
    <HoverCardContext value={state}>
      <Popover.Root open={open} onOpenChange={state.root.setOpen}>
        {props.children}
      </Popover.Root>
    </HoverCardContext>
  )
}

export interface HoverCardProps extends OpenStateProps {
  /** At least 500 ms: a card must not spring at a pointer that only passes. */
  openDelay?: number
  /** At least 300 ms: the pointer must be able to reach the card. */
  closeDelay?: number
  children?: ReactNode
}

export function HoverCard({
  openDelay = HOVER_OPEN_DELAY_MS,
  closeDelay = HOVER_CLOSE_DELAY_MS,
  children,
  ...props
}: HoverCardProps) {
  const [open, setOpen] = useOpenState(props)
  return (
    <HoverCardRoot
      open={open}
      wished={open}
      onWish={setOpen}
      openDelay={Math.max(openDelay, SHORTEST_OPEN_DELAY_MS)}
      closeDelay={Math.max(closeDelay, HOVER_CLOSE_DELAY_MS)}
    >
      {children}
    </HoverCardRoot>
  )
}
