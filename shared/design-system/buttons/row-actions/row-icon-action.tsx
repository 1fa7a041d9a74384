/*
 * Draws one action as a tap target, or an inactive button of the same kind where a row lacks that
 * action. Both ask lookOf whether the button is solid, so a blank and the icon it stands for match
 * in kind.
 */
import { TapTargetButtonSolid, TapTargetButtonTransparent } from '@quendal/tap-target'
import type { MouseEvent } from 'react'
import { type IconAction, isOff, lookOf } from './actions'

export function RowIconAction({ action }: { action: IconAction }) {
  const { icon: Icon, label, tooltip = label, loading, dataAttributes, onClick } = action
  const look = lookOf(action)
  const shared = {
    icon: <Icon aria-hidden />,
    ariaLabel: label,
    tooltip,
    disabled: isOff(action),
    loading,
    'data-orvek-table-icon-action': '',
    ...dataAttributes,
    // Comes after the spread, so dataAttributes cannot replace the handler that stops the press.
    onClick(event?: MouseEvent) {
      // The row behind would take the press too.
      event?.stopPropagation()
      // The result is passed on, so a promise from the action stays within the button's reach.
      return onClick(event)
    },
  }
  return look.isSolid ? (
    <TapTargetButtonSolid {...shared} tone={look.tone} />
  ) : (
    <TapTargetButtonTransparent {...shared} tone={look.tone} />
  )
}

/** Holds the place of an action that this row lacks, in its shape. */
export function EmptySlot({ slot }: { slot: IconAction }) {
  const { icon: Icon } = slot
  const shared = { icon: <Icon aria-hidden />, tooltip: false as const, disabled: true }
  return lookOf(slot).isSolid ? <TapTargetButtonSolid {...shared} /> : <TapTargetButtonTransparent {...shared} />
}
