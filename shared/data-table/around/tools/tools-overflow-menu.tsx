import { tableLookMarks, useTableDensity } from '@quendal/data-table/around/look/table-look'
import { Button } from '@quendal/design-system/control-button'
import { DeferredPopover, DeferredPopoverContent, DeferredPopoverTrigger } from '@quendal/design-system/deferred-face'
import { EllipsisGlyph } from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'
import { InsideToolsProvider } from './inside-tools'

interface ToolsOverflowMenuProps {
  label?: string
  children?: ReactNode
}

/** The tools of a table for which the toolbar has no room. */
export function ToolsOverflowMenu({ label = 'More tools', children }: ToolsOverflowMenuProps) {
  const density = useTableDensity()
  return (
    <DeferredPopover>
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
      <DeferredPopoverContent align="end" data-orvek-table-overflow-content="" {...tableLookMarks(density)}>
        <div className="flex min-w-48 flex-col items-stretch gap-0.5 [&_button]:justify-start">
          <InsideToolsProvider value>{children}</InsideToolsProvider>
        </div>
      </DeferredPopoverContent>
    </DeferredPopover>
  )
}
