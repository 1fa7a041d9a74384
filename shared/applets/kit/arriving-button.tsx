import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { outdatePresses } from '@quendal/design-system/press/outdated-presses'
import { pressedAt } from '@quendal/kit/press-age'
import { whenDrawn } from '@quendal/kit/when-drawn'
import { type MouseEvent, useEffect, useLayoutEffect, useRef } from 'react'

/**
 * A button that comes where another one was. It does nothing for a press that was meant for that one: the second half of a
 * double press, or one that a busy page hears late.
 */
export function ArrivingButton({ onClick, ...props }: ButtonProps) {
  const seenAt = useRef(Number.POSITIVE_INFINITY)
  useLayoutEffect(outdatePresses, [])
  useEffect(
    () =>
      whenDrawn((now) => {
        seenAt.current = now
      }),
    [],
  )
  function press(event: MouseEvent<HTMLButtonElement>): unknown {
    const isByPointer = event.detail > 0
    return isByPointer && pressedAt(event.nativeEvent) < seenAt.current ? undefined : onClick?.(event)
  }
  return <Button {...props} onClick={press} />
}
