/*
 * Draws a side panel at the right of the page, with a header above children that scroll by
 * themselves. It keeps no state of its own: the sheet is told that it is open at each draw, and a
 * wish to close it only calls onClose, so it stays until the parent stops drawing it.
 */
import { Sheet, SheetContent, SheetDescription, SheetHeader, SheetTitle } from '@quendal/design-system/sheet'
import type { ReactNode } from 'react'

interface RowSheetProps {
  title?: string
  /** Drawn in place of the title. */
  titleNode?: ReactNode
  description?: string
  /** In pixels. */
  defaultWidth?: number
  headerActions?: ReactNode
  onClose(): void
  children?: ReactNode
}

/** A row beside its table. It is open as long as it is drawn. */
export function RowSheet(props: RowSheetProps) {
  // The width is capped by the page: the default of 480 fills a phone 390 pixels wide and no more.
  const { title, titleNode, description, defaultWidth = 480, headerActions, onClose, children } = props
  return (
    <Sheet open onOpenChange={(open) => !open && onClose()}>
      <SheetContent
        side="right"
        className="max-w-full sm:max-w-full"
        style={{ width: `min(${defaultWidth}px, 100vw)` }}
        {...(!description && { 'aria-describedby': undefined })}
      >
        <SheetHeader>
          <div className="flex min-w-0 flex-wrap items-center gap-2">
            <SheetTitle className="wrap-anywhere min-w-0 flex-1">{titleNode ?? title}</SheetTitle>
            {headerActions}
          </div>
          {description && <SheetDescription>{description}</SheetDescription>}
        </SheetHeader>
        <div className="min-h-0 flex-1 overflow-y-auto">{children}</div>
      </SheetContent>
    </Sheet>
  )
}
