import type { Word } from '@quendal/design-system/attributes'
import { safeHref } from '@quendal/design-system/links/safe-href'
import { isNewTabClick } from '@quendal/design-system/menu-parts/select'
import { openWindow } from '@quendal/kit/outbound'
import type { PointerEvent, ReactNode } from 'react'

export interface IconSelectItem {
  readonly id: string
  readonly value: string
  readonly label: string
  readonly icon?: ReactNode
  /** Opens in a new tab by a press with a modifier key or the middle button. */
  readonly href?: string
}

export interface IconSelectProps {
  items: readonly IconSelectItem[]
  /** Stands on the closed button. */
  icon?: ReactNode
  value?: string
  onValueChange?(value: string): void
  disabled?: boolean
  searchable?: boolean
  searchPlaceholder?: string
  ariaLabel?: string
  size?: Word<'default' | 'touch'>
  className?: string
}

/** Whether the press asked for the item's page, which is then open in a new tab. */
export function openedInNewTab(event: PointerEvent, { href }: IconSelectItem): boolean {
  const address = safeHref(href)
  const isRightPress = event.button === 2
  if (!address || isRightPress || !isNewTabClick(event)) return false
  event.preventDefault()
  openWindow(address, '_blank', 'noopener,noreferrer')
  return true
}
