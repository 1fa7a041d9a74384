import { DropdownMenuItem, DropdownMenuLabel, DropdownMenuSeparator } from '@quendal/design-system/dropdown-menu'
import { Fragment } from 'react'
import type { PeekDoorMenuGroup } from '../doors/vocabulary'

/** The rows of a menu whose actions come in groups. */
export const DoorMenuGroups = ({ groups }: { groups: readonly PeekDoorMenuGroup[] }) =>
  groups.map((group, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a group has nothing else to be known by.
    <Fragment key={index}>
      {index > 0 && <DropdownMenuSeparator />}
      {group.label && <DropdownMenuLabel>{group.label}</DropdownMenuLabel>}
      {group.items.map((item) => (
        <DropdownMenuItem key={item.key} tone={item.tone} onSelect={() => item.onSelect()}>
          {item.label}
        </DropdownMenuItem>
      ))}
    </Fragment>
  ))
