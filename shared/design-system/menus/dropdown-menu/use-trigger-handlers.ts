import { isImeKey } from '@quendal/kit/keys'
import { type DOMAttributes, useRef } from 'react'

export const MENU_OPEN_KEYS: readonly string[] = ['Enter', ' ', 'ArrowDown']

type TriggerHandlers<Trigger> = Pick<
  DOMAttributes<Trigger>,
  'onPointerDown' | 'onPointerCancel' | 'onClick' | 'onKeyDown'
>

interface TriggerState {
  readonly open: boolean
  setOpen(open: boolean): void
  readonly disabled?: boolean
  /** The mouse, too, opens with its click. */
  readonly onClickAlone?: boolean
}

/** A mouse opens a menu as it goes down. A finger or pen opens it with the click: it may be about to scroll. */
export function useTriggerHandlers<Trigger>(
  { open, setOpen, disabled, onClickAlone }: TriggerState,
  own: TriggerHandlers<Trigger> = {},
): Required<TriggerHandlers<Trigger>> {
  const press = useRef<'acted' | 'waits'>(undefined)
  return {
    onPointerDown(event) {
      own.onPointerDown?.(event)
      press.current = 'acted'
      if (disabled || event.defaultPrevented || event.button !== 0) return
      const waits = onClickAlone || event.ctrlKey || event.pointerType === 'touch' || event.pointerType === 'pen'
      if (waits) press.current = 'waits'
      else setOpen(!open)
      // The trigger must not take the focus that the panel is about to get.
      if (waits || !open) event.preventDefault()
    },
    onPointerCancel(event) {
      own.onPointerCancel?.(event)
      press.current = undefined
    },
    onClick(event) {
      own.onClick?.(event)
      const pressed = press.current
      press.current = undefined
      if (disabled || event.defaultPrevented) return
      if (pressed === 'waits') setOpen(!open)
      // A screen reader clicks without any press.
      else if (!open && event.detail === 0) setOpen(true)
    },
    onKeyDown(event) {
      own.onKeyDown?.(event)
      const modified = event.altKey || event.ctrlKey || event.metaKey
      if (disabled || event.defaultPrevented || modified || isImeKey(event) || !MENU_OPEN_KEYS.includes(event.key))
        return
      event.preventDefault()
      setOpen(event.key === 'ArrowDown' || !open)
    },
  }
}

/** The attributes by which a trigger tells of its menu. */
export const triggerMarks = (open: boolean, contentId: string | undefined) =>
  ({
    'aria-haspopup': 'menu',
    'aria-expanded': open,
    'aria-controls': open ? contentId : undefined,
    'data-state': open ? 'open' : 'closed',
  }) as const
