/*
 * Draws a small button whose popover explains something nearby. One state drives it: the mouse or
 * keyboard focus shows the text for as long as it stays, and a click pins it until the next click
 * or until the popover asks to close. Pointer, focus and click events are stopped at the button,
 * so that a hint inside a pressable row or label does not set that off.
 */
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { DeferredPopover, DeferredPopoverContent, DeferredPopoverTrigger } from '@quendal/design-system/deferred-face'
import { isKeyboardFocus } from '@quendal/design-system/input-mode/keyboard-focus'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import type { Side } from '@quendal/design-system/tip-placement/boxes'
import { agentHintText } from '@quendal/design-system/tooltip/agent-hint'
import { InfoGlyph } from '@quendal/icons/glyphs'
import { swallowEvent } from '@quendal/kit/swallow-event'
import { type ReactNode, useId, useState } from 'react'

export interface InfoHintProps {
  text: ReactNode
  /** The button's name. */
  label?: string
  className?: string
  side?: Side
  /** Replaces the info glyph. */
  trigger?: ReactNode
  agentHint?: string | false
}

/**
 * The text can open on mere hovering, so neither opening nor closing may move the focus.
 */
const leaveFocusAlone = (event: Event) => event.preventDefault()

/**
 * Hovering counts for a mouse alone. A finger's tap also sends pointer enter and leave, but it
 * works through the click and goes straight to "pinned".
 */
export function InfoHint({ text, label = 'More info', className, side = 'top', trigger, agentHint }: InfoHintProps) {
  // "pinned" by a click; "shown" only while the mouse or the keyboard is on the button.
  const [state, setState] = useState<'closed' | 'shown' | 'pinned'>('closed')
  // Leaves a pinned hint as it is. After hover, click and pointer leave, the state runs "shown",
  // "pinned", "pinned".
  const setShown = (shown: boolean) => setState((now) => (now === 'pinned' ? now : shown ? 'shown' : 'closed'))
  const open = state !== 'closed'
  const textId = useId()
  return (
    <DeferredPopover open={open} onOpenChange={(next) => setState(next ? 'pinned' : 'closed')}>
      <DeferredPopoverTrigger
        aria-label={label}
        aria-describedby={open ? textId : undefined}
        data-agent-hint={agentHintText(text, agentHint)}
        className={cn(
          'focus-ring relative inline-flex shrink-0 cursor-help items-center justify-center after:absolute',
          isGiven(trigger)
            ? 'rounded-sm pointer-coarse:after:-inset-2.5'
            : 'size-3.5 rounded-full align-[-0.15em] text-muted-foreground after:-inset-1.25 hover:text-foreground focus-visible:text-foreground pointer-coarse:after:-inset-3.75',
          className,
        )}
        onPointerEnter={({ pointerType }) => pointerType === 'mouse' && setShown(true)}
        onPointerLeave={({ pointerType }) => pointerType === 'mouse' && setShown(false)}
        onPointerDown={stopPropagation}
        onPointerMove={stopPropagation}
        onClick={(event) => {
          swallowEvent(event)
          // A hint that is open from hovering is pinned by the first click, where a plain toggle
          // of `open` would close it under the pointer. The second click closes it.
          setState(state === 'pinned' ? 'closed' : 'pinned')
        }}
        onFocus={(event) => {
          stopPropagation(event)
          // A mouse press focuses the button too, and that focus must not count as a wish to see
          // the text.
          if (isKeyboardFocus()) setShown(true)
        }}
        onBlur={() => setShown(false)}
      >
        {isGiven(trigger) ? trigger : <InfoGlyph className="size-3.5" strokeWidth={2} />}
      </DeferredPopoverTrigger>
      <DeferredPopoverContent
        aria-label={label}
        side={side}
        sideOffset={6}
        sizing="fit"
        textSize="xs"
        padding="none"
        className="max-w-[min(16rem,100vw-2rem)] rounded-[0.625rem] px-3 py-2 font-normal"
        onClick={swallowEvent}
        onPointerDown={stopPropagation}
        onOpenAutoFocus={leaveFocusAlone}
        onCloseAutoFocus={leaveFocusAlone}
      >
        <div id={textId}>{text}</div>
      </DeferredPopoverContent>
    </DeferredPopover>
  )
}
