/*
 * Draws what a tap button shows inside its pill and the badge beside it. The glyph's classes come
 * from `TapButton` and are put on whichever form is drawn: the caller's element, a span or the
 * svg. The svg and the badge are hidden from assistive technology, so the name must come from the
 * box.
 */
import { badgeText } from '@quendal/design-system/control-button/badge'
import { clsx } from 'clsx'
import { cloneElement, isValidElement, type ReactNode } from 'react'
import type { TapButtonProps } from './tap-props'

interface DrawingProps {
  className: string
  strokeWidth?: number
  children: ReactNode
}

export function Drawing({ className, strokeWidth = 2, children }: DrawingProps) {
  return (
    <svg
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
      className={className}
    >
      {children}
    </svg>
  )
}

/** The caller's icon, else the drawing; nothing for a button that is only a label. */
export function TapGlyph({ icon, ...drawing }: DrawingProps & { icon: ReactNode }) {
  if (isValidElement<{ className?: string }>(icon)) {
    // Cloning adds the glyph's classes without a further element around the icon. An icon
    // component must pass `className` on for them to take effect.
    return cloneElement(icon, { className: clsx(drawing.className, icon.props.className) })
  }
  // Text cannot carry a class, so a span does. A falsy icon, such as 0, gives way to the drawing.
  if (icon) return <span className={drawing.className}>{icon}</span>
  return drawing.children ? <Drawing {...drawing} /> : null
}

export function TapBadge({ badge }: Pick<TapButtonProps, 'badge'>) {
  const dot = badge === 'dot' ? '' : badge === 'muted-dot' ? 'muted' : undefined
  const text = badgeText(typeof badge === 'number' ? badge : dot !== undefined)
  if (text === undefined) return null
  // `data-reach` is set only from two characters on: "12" gives 2, while "7" leaves it off.
  return (
    <span
      className="orvek-tap-badge"
      aria-hidden="true"
      data-dot={dot}
      data-reach={text.length > 1 ? text.length : undefined}
    >
      {text}
    </span>
  )
}
