/*
 * Draws a quiet ellipsis button whose dropdown begins with the label and lists one item for each
 * door, in the order given. It keeps no state and doesn't check for an empty list: without doors,
 * the button still opens a menu that holds only its label.
 */
import { Button } from '@quendal/design-system/control-button'
import {
  DeferredDropdownMenu,
  DeferredDropdownMenuContent,
  DeferredDropdownMenuLabel,
  DeferredDropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu/deferred'
import { EllipsisGlyph } from '@quendal/icons/glyphs'
import { DrillMenuItem } from './drill-menu-item'
import type { DrillMenuEntry } from './menu-entry'

/** The ways to the record that the last filter names. */
export function FocusDoorsMenu({ label, doors }: { label: string; doors: readonly DrillMenuEntry[] }) {
  // The button shows nothing but an icon, so this text is its accessible name as well as its
  // tooltip.
  const name = `Open ${label}`
  return (
    <DeferredDropdownMenu>
      <DeferredDropdownMenuTrigger asChild>
        <Button
          variant="quiet"
          size="sm"
          icon={<EllipsisGlyph />}
          aria-label={name}
          title={name}
          data-orvek-drill-focus-doors=""
        />
      </DeferredDropdownMenuTrigger>
      <DeferredDropdownMenuContent align="start">
        <DeferredDropdownMenuLabel>{label}</DeferredDropdownMenuLabel>
        {doors.map((item) => (
          <DrillMenuItem key={item.id} item={item} />
        ))}
      </DeferredDropdownMenuContent>
    </DeferredDropdownMenu>
  )
}
