import { tableLookMarks, useTableDensity } from '@quendal/data-table/around/look/table-look'
import { Button } from '@quendal/design-system/control-button'
import { DeferredPopover, DeferredPopoverContent, DeferredPopoverTrigger } from '@quendal/design-system/deferred-face'
import { EllipsisGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, useState } from 'react'
import { choosesTool, InsideToolsProvider } from './inside-tools'

interface ToolsOverflowMenuProps {
  label?: string
  children?: ReactNode
}

/** The tools of a table for which the toolbar has no room. */
export function ToolsOverflowMenu({ label = 'More tools', children }: ToolsOverflowMenuProps) {
  const density = useTableDensity()
  const [open, setOpen] = useState(false)
  return (
    <DeferredPopover open={open} onOpenChange={setOpen}>
      <DeferredPopoverTrigger asChild>
        <Button
          variant="quiet"
          icon={<EllipsisGlyph />}
          aria-label={label}
          title={label}
          data-orvek-table-overflow=""
          className="size-8"
        />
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
