/*
 * Draws the two doors that open a menu: More, for doors that are not on the strip, and an action
 * door with choices of its own. Both are built on DoorMenu, which owns the open state, passes it
 * to usePeekHold and disables the trigger while the card loads or the door is busy.
 */
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { BusyGlyph } from '@quendal/design-system/press/busy-glyph'
import { EllipsisGlyph } from '@quendal/icons/glyphs'
import { openWindow } from '@quendal/kit/outbound'
import { type ReactElement, type ReactNode, useState } from 'react'
import { usePeekContext } from '../card/contexts'
import { usePeekHold } from '../card/hold'
import { QuietDoor } from '../doors/door-button'
import type { ResolvedDoor } from '../doors/take-doors'
import { keepFromRow } from '../links'
import { glyphElement } from '../pieces/glyph'
import { DoorMenuGroups } from './door-menu-groups'

interface DoorMenuProps {
  label: string
  icon: ReactElement | undefined
  busy?: boolean
  /**
   * The close function is for rows whose choice may be cancelled, since such a choice does not
   * close the menu by itself.
   */
  children(close: () => void): ReactNode
}

function DoorMenu({ label, icon, busy, children }: DoorMenuProps) {
  const { loading } = usePeekContext()
  const [open, setOpen] = useState(false)
  usePeekHold(open)
  return (
    <DropdownMenu modal={false} open={open} onOpenChange={setOpen}>
      <DropdownMenuTrigger asChild disabled={loading || busy}>
        <QuietDoor label={label} icon={icon} />
      </DropdownMenuTrigger>
      <DropdownMenuContent align="end" data-peek-no-drag="" onClick={keepFromRow}>
        {children(() => setOpen(false))}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}

/** What a press on the door would do: its handler, and then its address unless the handler has cancelled that. */
function runOverflowDoor({ onClick, href, newTab }: ResolvedDoor, event: Event): unknown {
  // The handler has to run first, because it may cancel the event. Only a cancel made before it
  // returns counts: after an await, the address has already been followed.
  const result = onClick?.(event)
  if (!href || event.defaultPrevented) return result
  // A menu row is no link, so the address is followed by code. Without newTab the current page is
  // left for it.
  if (newTab) openWindow(href)
  else window.location.assign(href)
  return result
}

export function MoreDoors({ doors }: { doors: readonly ResolvedDoor[] }) {
  return (
    <DoorMenu label="More" icon={<EllipsisGlyph />}>
      {(close) =>
        doors.map((door) => (
          <DropdownMenuItem
            key={door.key}
            disabled={door.busy}
            onSelect={(event) => {
              // A cancelled choice would keep the menu open, which is not what the door meant.
              close()
              return runOverflowDoor(door, event)
            }}
          >
            {glyphElement(door.icon)}
            {door.label}
          </DropdownMenuItem>
        ))
      }
    </DoorMenu>
  )
}

/**
 * Such a door does nothing but open its menu: its own onClick and href are not used here.
 */
export function PeekActionMenu({ door: { label, icon, busy, menu = [] } }: { door: ResolvedDoor }) {
  return (
    <DoorMenu label={label} icon={busy ? <BusyGlyph /> : glyphElement(icon)} busy={busy}>
      {() => <DoorMenuGroups groups={menu} />}
    </DoorMenu>
  )
}
