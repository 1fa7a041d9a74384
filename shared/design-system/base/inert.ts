// What both buttons do when they may not be pressed.
import { cloneElement, createElement, isValidElement, type ReactNode } from 'react'

/** The attributes of a button that is off for a reason; nothing when the reason is blank. */
export function disabledReasonAttributes(disabledReason: string | null | undefined) {
  const reason = String(disabledReason ?? '').trim()
  return reason ? { title: reason, 'aria-description': reason } : undefined
}

const PRESS_HANDLER = /^on((Aux|Double)?Click|(Pointer|Mouse|Key)(Down|Up)|Touch(Start|End))(Capture)?$/
const PLAIN_ATTRIBUTE = /^(ref|id|className|style|title|children|role|aria-.*|data-.*)$/

/**
 * The child of an inert button, without its press handlers and its address. Swallowing the click is not enough:
 * the child's own handler runs first, and the middle button opens a link without any click.
 */
export function inertChild(child: ReactNode, tabIndex: number): ReactNode {
  if (!isValidElement<Record<string, unknown>>(child)) return child
  const entries = Object.entries(child.props)
  if (child.props.href == null) {
    const handlers = entries.filter(([name]) => PRESS_HANDLER.test(name)).map(([name]) => [name, undefined])
    return cloneElement(child, { ...Object.fromEntries(handlers), tabIndex })
  }
  // A link component cannot be drawn without an address, so a plain anchor stands for every link.
  const attributes = Object.fromEntries(entries.filter(([name]) => PLAIN_ATTRIBUTE.test(name)))
  return createElement('a', { key: child.key, role: 'link', ...attributes, tabIndex })
}
