import { focusInPlace, tabbablesIn } from '@quendal/design-system/focus/focus-moves'
import { isTouchHost } from '@quendal/design-system/input-mode/touch-host'
import { isImeKey } from '@quendal/kit/keys'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { Popover } from 'radix-ui'
import { composeEventHandlers, Primitive } from 'radix-ui/internal'
import { type ComponentProps, type KeyboardEvent, type MouseEvent, useCallback } from 'react'
import { useHoverCard } from './root'

interface HoverCardTriggerProps extends ComponentProps<typeof Primitive.a> {
  /** False where the card only tells what pressing the trigger shows anyway: a tap then presses it at once. */
  opensByTap?: boolean
}

export function HoverCardTrigger({ ref, opensByTap = true, ...props }: HoverCardTriggerProps) {
  const { root, intent, contentId } = useHoverCard()
  const register = useCallback(
    (trigger: HTMLAnchorElement | null) => {
      intent.trigger = trigger
    },
    [intent],
  )

  /** Where nothing hovers. The tap that opens the card does not follow a link; the next one closes the card, and does. */
  function tap(event: MouseEvent) {
    // The click of a key has no count.
    if (!opensByTap || event.detail === 0 || !isTouchHost()) return
    if (root.open) return root.setOpen(false)
    event.preventDefault()
    intent.tapTrigger()
  }

  // The card lies at the end of the page, but for the keyboard it follows its trigger.
  function tabIntoCard(event: KeyboardEvent<HTMLElement>) {
    if (event.key !== 'Tab' || event.shiftKey || isImeKey(event) || !intent.card) return
    const [first] = tabbablesIn(intent.card)
    if (!first || (tabbablesIn(event.currentTarget).at(-1) ?? event.target) !== event.target) return
    event.preventDefault()
    focusInPlace(first)
  }

  return (
    <Popover.Anchor asChild>
      <Primitive.a
        data-state={root.open ? 'open' : 'closed'}
        aria-controls={root.open ? contentId : undefined}
        {...props}
        ref={useMergedRefs(register, ref)}
        onPointerEnter={composeEventHandlers(props.onPointerEnter, (event) => intent.enterTrigger(event))}
        onPointerLeave={composeEventHandlers(props.onPointerLeave, (event) => intent.leave(event))}
        // biome-ignore lint/a11y/useValidAnchor: a link stays one, and its first tap only shows where it leads.
        onClick={composeEventHandlers(props.onClick, tap)}
        onFocus={composeEventHandlers(props.onFocus, () => intent.focusTrigger())}
        onBlur={composeEventHandlers(props.onBlur, () => intent.blur())}
        onKeyDown={composeEventHandlers(props.onKeyDown, tabIntoCard)}
      />
    </Popover.Anchor>
  )
}
