import { doorCount, type IconAction, iconCount, menuOrder, placeOf } from './actions'
import { BrokenActionsNotice } from './broken-actions-notice'
import { CopyHostingMenu, RowOverflowMenu } from './overflow-menu'
import { EmptySlot, RowIconAction } from './row-icon-action'

export interface TableIconActionsProps {
  actions: readonly IconAction[]
  /** How many of them show as icons; two at most. */
  inline?: number
  /** The places of all rows, from `mergeActionSlots`. */
  slots?: readonly IconAction[]
  menuLabel?: string
  /** The menu also holds the row's copy and export. */
  hostsCopy?: boolean
  /** The ways to the row's record. They take the places that its actions leave. */
  doors?: readonly IconAction[]
}

function Slot({ slot, action }: { slot: IconAction; action: IconAction | undefined }) {
  const mark = { 'data-orvek-table-action-slot': placeOf(slot) }
  return action ? (
    <span {...mark} className="inline-flex">
      <RowIconAction action={action} />
    </span>
  ) : (
    <span {...mark} data-orvek-table-action-slot-empty="" aria-hidden inert className="invisible inline-flex">
      <EmptySlot slot={slot} />
    </span>
  )
}

/** What can be done with a table's row: up to two icons, and a menu with everything. */
export function TableIconActions(props: TableIconActionsProps) {
  const { actions, inline, slots, menuLabel, hostsCopy = false, doors = [] } = props
  // Tables of stored pages may still hand in drawn buttons.
  if (!Array.isArray(actions)) return <BrokenActionsNotice />
  const count = iconCount(props)
  const Menu = hostsCopy ? CopyHostingMenu : RowOverflowMenu
  return (
    <>
      {slots && !Number.isFinite(inline)
        ? slots
            .slice(0, count)
            .map((slot) => (
              <Slot key={placeOf(slot)} slot={slot} action={actions.find((one) => placeOf(one) === placeOf(slot))} />
            ))
        : actions.slice(0, count).map((action) => <RowIconAction key={action.id} action={action} />)}
      {doors.slice(0, doorCount(count)).map((door) => (
        <RowIconAction key={door.id} action={door} />
      ))}
      <Menu actions={menuOrder([...doors, ...actions])} label={menuLabel} />
    </>
  )
}
