import type { ComponentProps, MouseEvent } from 'react'
import { useFrame } from '../frame/context'
import { goTo } from './navigation'

interface LinkProps extends Omit<ComponentProps<'a'>, 'href'> {
  /** A path of the applet, such as "/orders". */
  readonly to: string
}

const isPlainPress = ({ button, metaKey, ctrlKey, shiftKey, altKey }: MouseEvent) =>
  button === 0 && !(metaKey || ctrlKey || shiftKey || altKey)

export function Link({ to, onClick, ...props }: LinkProps) {
  const { channel, hrefFor } = useFrame()
  function press(event: MouseEvent<HTMLAnchorElement>): void {
    onClick?.(event)
    if (event.defaultPrevented || (hrefFor && !isPlainPress(event))) return
    event.preventDefault()
    void goTo(channel, to)
  }
  // Without an address of its own the link still has to be one for the keyboard and for screen readers.
  return <a href={hrefFor?.(to) ?? '#'} {...props} onClick={press} />
}
