import { Dialog, DialogContent, DialogHeader, DialogTitle } from '@quendal/design-system/dialog'
import type { TableWindowPanelProps } from '@quendal/design-system/table-contexts'

type TableWindowProps = Pick<
  TableWindowPanelProps,
  'title' | 'width' | 'height' | 'actionsRight' | 'sidebar' | 'look' | 'onClose' | 'children'
>

/** A window over the page, for a row or a table in it. It is open as long as it is drawn. */
export function TableWindow(props: TableWindowProps) {
  const { title, width = 720, height = 560, actionsRight, sidebar, look, onClose, children } = props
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
        {/* With large text, or on a phone, the sidebar stands above the rest. */}
        <div className="flex min-h-0 flex-1 flex-wrap content-start gap-4 overflow-y-auto">
          {sidebar && <aside className="w-56 max-w-full">{sidebar}</aside>}
          <div className="min-w-[min(100%,18rem)] flex-1">{children}</div>
        </div>
      </DialogContent>
    </Dialog>
  )
}
