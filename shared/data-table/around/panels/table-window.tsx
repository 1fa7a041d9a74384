/*
 * Lays out a dialog with a title row, an optional sidebar and a body. It keeps no open state: a
 * request to close goes to onClose, and the window stays until its host stops drawing it.
 */
import { Dialog, DialogContent, DialogHeader, DialogTitle } from '@quendal/design-system/dialog'
import type { TableWindowPanelProps } from '@quendal/design-system/table-contexts'

export type TableWindowProps = Pick<
  TableWindowPanelProps,
  'title' | 'width' | 'height' | 'actionsRight' | 'sidebar' | 'look' | 'onClose' | 'children'
>

/** A window over the page, for a row or a table in it. It is open as long as it is drawn. */
export function TableWindow(props: TableWindowProps) {
  // Sizes are upper bounds in pixels, which the viewport can lower. With a root font of 16 pixels,
  // a width of 720 becomes 368 on a screen 400 wide.
  const { title, width = 720, height = 560, actionsRight, sidebar, look, onClose, children } = props
  // On narrow screens sidebar and body stack and scroll as one; from the sm breakpoint on they
  // stand side by side and each scrolls by itself.
  return (
    <Dialog open onOpenChange={(open) => !open && onClose()}>
      <DialogContent
        data-orvek-table-window=""
        {...(look === 'mac' && { 'data-orvek-table-look': 'mac', 'data-orvek-control-scale': 'mac' })}
        aria-describedby={undefined}
        className="max-w-none"
        style={{ width: `min(${width}px, 100vw - 2rem)`, height: `min(${height}px, 85dvh)` }}
      >
        <DialogHeader>
          <div className="flex min-w-0 flex-wrap items-center gap-2">
            <DialogTitle data-orvek-table-window-title="" className="wrap-anywhere min-w-0 flex-1">
              {title}
            </DialogTitle>
            {actionsRight}
          </div>
        </DialogHeader>
        <div className="flex min-h-0 flex-1 flex-col gap-4 overflow-y-auto sm:flex-row sm:overflow-hidden">
          {sidebar && <aside className="shrink-0 sm:w-56 sm:overflow-y-auto">{sidebar}</aside>}
          <div className="min-w-0 flex-1 sm:overflow-y-auto">{children}</div>
        </div>
      </DialogContent>
    </Dialog>
  )
}
