/*
 * Separates what a menu-look row shows from the props of its element, and draws the shown part. A
 * row component calls `splitRowContent` first, hands the content to `MenuLookRowText` and spreads
 * the rest on its own button or link. That keeps content props such as `icon` or `trail` from
 * landing on the element as attributes.
 */
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { CheckIcon15 } from '@quendal/icons/icons-15'
import type { ReactNode } from 'react'
import { MENU_LOOK_CLASSES as CLASSES } from './classes'

export interface RowContent {
  icon?: ReactNode
  label?: ReactNode
  /** The label's tip; where nothing hovers, and there is no description, a line below it. */
  labelTitle?: string
  description?: ReactNode
  trail?: ReactNode
  badge?: ReactNode
  shortcut?: string
  current?: boolean
}

/** A row's props, as its content and the rest. */
export function splitRowContent<Props extends RowContent>(props: Props) {
  const { icon, label, labelTitle, description, trail, badge, shortcut, current, ...rest } = props
  // `as const` makes this a pair rather than an array of mixed items, so each half keeps its own
  // type when destructured.
  return [{ icon, label, labelTitle, description, trail, badge, shortcut, current }, rest] as const
}

/**
 * `aria-current` is left off rather than set to false when the row is not current.
 */
export const currentMarks = (current: boolean | undefined) => ({
  'data-current': flag(current),
  'aria-current': current || undefined,
})

export function MenuLookIconSlot({ children }: { children?: ReactNode }) {
  return <span className={CLASSES.iconSlot}>{children}</span>
}

/**
 * A description wins over `labelTitle` for the line below the label. With `labelTitle` alone, the
 * same text is both the tip and a line marked `data-touch-hint`; with neither, no line is drawn.
 * An empty `shortcut` draws no `kbd`.
 */
export function MenuLookRowText({ icon, label, labelTitle, description, trail, badge, shortcut, current }: RowContent) {
  return (
    <>
      {isGiven(icon) && <MenuLookIconSlot>{icon}</MenuLookIconSlot>}
      <span className={CLASSES.text}>
        <span dir="auto" className={CLASSES.label} title={labelTitle}>
          {label}
        </span>
        {(isGiven(description) || labelTitle) && (
          <span className={CLASSES.hint} data-touch-hint={flag(!isGiven(description))}>
            {isGiven(description) ? description : labelTitle}
          </span>
        )}
      </span>
      {isGiven(trail) && (
        <>
          {' '}
          <span className={CLASSES.trail}>{trail}</span>
        </>
      )}
      {isGiven(badge) && <span className={CLASSES.badge}>{badge}</span>}
      {shortcut && <kbd className={CLASSES.shortcut}>{shortcut}</kbd>}
      {current && <CheckIcon15 aria-hidden data-menu-current-mark="" className={CLASSES.current} />}
    </>
  )
}
