import { tableLookMarks, useTableDensity } from '@quendal/data-table/table/look/table-look'
import { Button } from '@quendal/design-system/control-button'
import { DeferredPopover, DeferredPopoverContent, DeferredPopoverTrigger } from '@quendal/design-system/deferred-face'
import { EllipsisGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, useState } from 'react'
import { choosesTool, InsideToolsProvider } from './inside-tools'

interface ToolsOverflowMenuProps {
  label?: string
  /** Marks the menu: cards have no heads that would show why rows are missing. */
  isFiltered?: boolean
  children?: ReactNode
}

/** The tools of a table for which the toolbar has no room. */
export function ToolsOverflowMenu({ label = 'More tools', isFiltered = false, children }: ToolsOverflowMenuProps) {
  const density = useTableDensity()
  const [open, setOpen] = useState(false)
  return (
    <DeferredPopover open={open} onOpenChange={setOpen}>
      <DeferredPopoverTrigger asChild>
        <Button
          variant="quiet"
          icon={<EllipsisGlyph />}
          aria-label={label}
          title={isFiltered ? `${label} (filters are on)` : label}
          data-orvek-table-overflow=""
          className="relative size-8"
        >
          {isFiltered && (
            <span data-orvek-table-filtered="" className="absolute end-1 top-1 size-1.5 rounded-full bg-primary" />
          )}
        </Button>
      </DeferredPopoverTrigger>
      <DeferredPopoverContent
        align="end"
        aria-label={label}
        data-orvek-table-overflow-content=""
        {...tableLookMarks(density)}
      >
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: a button that is pressed by a key sends a click too. */}
        {/* biome-ignore lint/a11y/noStaticElementInteractions: only the buttons in it are pressed. */}
        <div
          className="flex min-w-48 flex-col items-stretch gap-0.5 [&_button]:justify-start"
          onClick={({ target }) => choosesTool(target) && setOpen(false)}
        >
          <InsideToolsProvider value>{children}</InsideToolsProvider>
        </div>
      </DeferredPopoverContent>
    </DeferredPopover>
  )
}
