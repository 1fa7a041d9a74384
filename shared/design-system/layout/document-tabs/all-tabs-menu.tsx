/*
 * Lists the tabs of a strip in a dropdown and selects the one picked. The entries are read from
 * the data attributes of the tab elements each time the menu opens, so a label that changes while
 * it is open shows at the next opening.
 */
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { CheckGlyph, ChevronDownGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { UnsavedDot } from './document-tab'

interface AllTabsMenuProps {
  tabs(): readonly HTMLElement[]
  order: readonly string[] | undefined
  selected: string | null
  onSelect(value: string): void
  onOpenChange: ((open: boolean) => void) | undefined
}

interface Entry {
  readonly value: string
  readonly label: string
  readonly dirty: boolean
}

export function AllTabsMenu({ tabs, order, selected, onSelect, onOpenChange }: AllTabsMenuProps) {
  const [entries, setEntries] = useState<readonly Entry[]>([])

  function readTabs(): void {
    // An empty label falls back to the value. Dirty goes by the presence of the attribute, so even
    // "false" would count.
    const read = tabs().map(({ dataset }) => {
      const value = dataset.value ?? ''
      return { value, label: dataset.label || value, dirty: dataset.dirty !== undefined }
    })
    // With an order, ids without an element are skipped and elements it doesn't name are left out:
    // order A, B, C with elements C, A gives A, C.
    setEntries(order ? order.flatMap((id) => read.find(({ value }) => value === id) ?? []) : read)
  }

  return (
    <DropdownMenu
      onOpenChange={(open) => {
        if (open) readTabs()
        onOpenChange?.(open)
      }}
    >
      <DropdownMenuTrigger className="orvek-document-tabs-end" aria-label="All tabs" title="All tabs">
        <ChevronDownGlyph />
      </DropdownMenuTrigger>
      <DropdownMenuContent align="end">
        {entries.map(({ value, label, dirty }) => (
          <DropdownMenuItem key={value} onSelect={() => onSelect(value)}>
            <span className="orvek-document-tabs-menu-mark">{value === selected && <CheckGlyph />}</span>
            <span className="orvek-document-tabs-menu-label">{label}</span>
            {dirty && <UnsavedDot />}
          </DropdownMenuItem>
        ))}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
