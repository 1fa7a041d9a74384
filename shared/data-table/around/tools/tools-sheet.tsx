import { BottomSheet, BottomSheetBody } from '@quendal/design-system/bottom-sheet'
import { Button } from '@quendal/design-system/control-button'
import { type MouseEvent, type ReactNode, useState } from 'react'
import { choosesTool, InsideToolsProvider } from './inside-tools'

interface ToolsSheetProps {
  label?: string
  /** The sheet's name for screen readers. */
  title?: string
  /** Above the tools. */
  top?: ReactNode
  children?: ReactNode
}

/** The tools of a table on a phone. */
export function ToolsSheet({ label = 'Tools', title = 'Table tools', top, children }: ToolsSheetProps) {
  const [open, setOpen] = useState(false)
  const closeAfterPress = ({ target }: MouseEvent) => {
    if (choosesTool(target)) setOpen(false)
  }
  return (
    <>
      <Button
        variant="outline"
        size="sm"
        aria-haspopup="dialog"
        aria-expanded={open}
        data-orvek-table-tools=""
        onClick={() => setOpen(true)}
      >
        {label}
      </Button>
      <BottomSheet open={open} onOpenChange={setOpen} title={title} surface="solid">
        <BottomSheetBody>
          {/* biome-ignore lint/a11y/useKeyWithClickEvents: a button that is pressed by a key sends a click too. */}
          {/* biome-ignore lint/a11y/noStaticElementInteractions: only the buttons in it are pressed. */}
          <div
            data-orvek-table-tools-sheet=""
            className="flex flex-col gap-3 [&_button]:min-h-10"
            onClick={closeAfterPress}
          >
            {top}
            <InsideToolsProvider value>{children}</InsideToolsProvider>
          </div>
        </BottomSheetBody>
      </BottomSheet>
    </>
  )
}
