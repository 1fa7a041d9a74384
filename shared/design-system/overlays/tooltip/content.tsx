/*
 * Renders the bubble in a portal and joins Radix, which draws it, to the placement engine, which
 * moves it. The bubble mounts invisible; an effect hands it to keepBubblePlaced, whose owner
 * callbacks set the position and then reveal it. Those values override the caller's side and
 * offsets in the next render. Escape is handled here on the window rather than by Radix whenever a
 * tooltip root is present.
 */
import { knownWord, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { MAX_WIDTH_EXTENTS, type MaxWidthExtent } from '@quendal/design-system/extents'
import { holdOffRadixEscape } from '@quendal/design-system/layers/escape-stack'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { MOTION_POPPER } from '@quendal/design-system/layers/motion'
import { type PortalContainer, useOverlayContainer } from '@quendal/design-system/layers/portal-container'
import { askedTitleSide, type Side } from '@quendal/design-system/tip-placement'
import { OPPOSITE } from '@quendal/design-system/tip-placement/boxes'
import { isImeKey } from '@quendal/kit/keys'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { ownValue } from '@quendal/kit/own-value'
import { Tooltip as Primitive } from 'radix-ui'
import { type ComponentProps, use, useEffect, useState } from 'react'
import { TITLE_TOOLTIP_Z } from './attributes'
import { type BubblePosition, keepBubblePlaced } from './bubble-placement'
import { TooltipRootContext } from './state'

export interface TooltipContentProps extends ComponentProps<typeof Primitive.Content> {
  /** The side preferred when neither `side` nor the page asks for one. */
  fallbackSide?: Side
  container?: PortalContainer
  animated?: boolean
  maxWidth?: MaxWidthExtent
  mono?: boolean
  stack?: Word<'xs'>
  scroll?: boolean
  /** For longer texts: keeps line breaks, on roomier lines. */
  reading?: boolean
  /** Read by the root. */
  agentHint?: string | false
}

/**
 * Takes agentHint out of the props, so that it does not travel on to the rendered element.
 */
export function TooltipContent({ container: explicit, agentHint: _readByRoot, ...props }: TooltipContentProps) {
  const { container, waiting } = useOverlayContainer(use(TooltipRootContext)?.open, explicit)
  if (waiting) return null
  return (
    <Primitive.Portal container={container}>
      <Bubble {...props} />
    </Primitive.Portal>
  )
}

/** Mounted for one opening. */
function Bubble({
  ref,
  side: givenSide,
  fallbackSide,
  sideOffset = 4,
  collisionPadding = 8,
  animated = true,
  maxWidth,
  mono,
  stack,
  scroll,
  reading,
  className,
  style,
  onEscapeKeyDown,
  ...props
}: Omit<TooltipContentProps, 'container' | 'agentHint'>) {
  const root = use(TooltipRootContext)
  const triggerRef = root?.trigger
  // State rather than a ref, so that the placing effect runs once the element exists.
  const [bubble, setBubble] = useState<HTMLDivElement | null>(null)
  const [position, setPosition] = useState<BubblePosition>()
  // Until placed, the bubble is only invisible, which leaves it measurable. Without a root no
  // placing effect runs to reveal it, so it starts out as placed.
  const [placed, setPlaced] = useState(!root)
  const side = knownWord(OPPOSITE, givenSide)
  const centred = (props.align ?? 'center') === 'center'
  // Lets the effects read the newest props without running again, which would restart the placing
  // on each render.
  const latest = useLatestRef({ side, fallbackSide, sideOffset, centred, onEscapeKeyDown, dismiss: root?.dismiss })

  useEffect(() => {
    if (!bubble || !triggerRef) return
    const owner = { request: () => latest.current, move: setPosition, reveal: () => setPlaced(true) }
    return keepBubblePlaced(bubble, triggerRef.current, owner)
  }, [bubble, triggerRef, latest])

  // A tip closes along with whatever else the key is for, and uses nothing up.
  useEffect(() => {
    function closeAlong(event: KeyboardEvent) {
      // An Escape that belongs to an input method ends the composition and leaves the tip open.
      if (event.key !== 'Escape' || isImeKey(event)) return
      // The caller's handler goes first and can keep the tip open with preventDefault.
      latest.current.onEscapeKeyDown?.(event)
      if (!event.defaultPrevented) latest.current.dismiss?.()
    }
    // Captured at the window, so a handler deeper in the page cannot stop the key before it gets
    // here.
    window.addEventListener('keydown', closeAlong, true)
    return () => window.removeEventListener('keydown', closeAlong, true)
  }, [latest])

  // Serves only until the engine has answered, and only when no side was given.
  const askedSide = () => (triggerRef?.current ? askedTitleSide(triggerRef.current, fallbackSide).side : 'top')
  // The caller's props are spread before side and the offsets, so the placement wins. A computed
  // alignOffset counts from the trigger's start, hence align becomes start along with it;
  // otherwise the caller's align stays.
  return (
    <Primitive.Content
      data-slot="tooltip-content"
      collisionPadding={collisionPadding}
      className={cn(
        'orvek-tooltip',
        ownValue(MAX_WIDTH_EXTENTS, maxWidth) ?? MAX_WIDTH_EXTENTS.xs,
        animated && placed && MOTION_POPPER,
        mono && 'font-mono',
        stack === 'xs' && 'space-y-1',
        scroll && 'max-h-72 overflow-y-auto overscroll-contain',
        reading && 'whitespace-pre-wrap text-sm/5 font-normal',
        className,
      )}
      style={{ zIndex: TITLE_TOOLTIP_Z, ...style, ...(!placed && { visibility: 'hidden' }) }}
      {...props}
      ref={useMergedRefs(setBubble, ref)}
      onEscapeKeyDown={root ? holdOffRadixEscape : onEscapeKeyDown}
      side={position?.side ?? side ?? askedSide()}
      sideOffset={position?.sideOffset ?? sideOffset}
      {...(position?.alignOffset !== undefined && { align: 'start', alignOffset: position.alignOffset })}
    />
  )
}
