/*
 * Turns a menu entry, given as plain data, into a menu item or, if it has a submenu, into a nested
 * menu whose entries are drawn by the same component in turn.
 */
import {
  DropdownMenuItem,
  DropdownMenuSub,
  DropdownMenuSubContent,
  DropdownMenuSubTrigger,
} from '@quendal/design-system/dropdown-menu'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import type { DrillMenuEntry } from './menu-entry'

interface DrillMenuItemProps {
  item: DrillMenuEntry
  /** It does something with the group, where others lead to a record. */
  action?: boolean
}

function EntryIcon({ icon: Icon }: Pick<DrillMenuEntry, 'icon'>) {
  const { MenuIcon } = useOrvekDataTableHost()
  // A string is a name for the host's MenuIcon to draw, and without that component no icon
  // appears. Anything else is drawn as a component itself.
  if (typeof Icon === 'string') return MenuIcon && <MenuIcon name={Icon} className="size-4" />
  return Icon && <Icon className="size-4" />
}

export function DrillMenuItem({ item, action = false }: DrillMenuItemProps) {
  // Giving a disabledReason is enough to disable the item, but an explicit disabled wins, even
  // false. The reason also serves as the tooltip.
  const { id, label, icon, submenu, disabledReason, disabled = disabledReason !== undefined, onSelect } = item
  // The parent only opens its submenu, so its onSelect plays no part; action is handed down to the
  // entries.
  if (submenu) {
    return (
      <DropdownMenuSub>
        <DropdownMenuSubTrigger data-orvek-drill-door={id}>
          <EntryIcon icon={icon} />
          {label}
        </DropdownMenuSubTrigger>
        <DropdownMenuSubContent>
          {submenu.map((entry) => (
            <DrillMenuItem key={entry.id} item={entry} action={action} />
          ))}
        </DropdownMenuSubContent>
      </DropdownMenuSub>
    )
  }
  return (
    <DropdownMenuItem
      {...(action ? { 'data-orvek-drill-group-action': id } : { 'data-orvek-drill-door': id })}
      disabled={disabled}
      title={disabledReason}
      tone={item.destructive ? 'destructive' : undefined}
      onSelect={() => void onSelect?.()}
    >
      <EntryIcon icon={icon} />
      {label}
    </DropdownMenuItem>
  )
}
