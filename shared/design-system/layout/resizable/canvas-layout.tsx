/*
 * Lays out columns side by side, each a stack of panels, with a gap to drag between neighbours.
 * The columns form one horizontal group and each holds a vertical group of its own, so sizing the
 * rows of one column leaves the others alone. An expanded panel is drawn by itself, without any
 * group.
 */
import { cn } from '@quendal/design-system/cn'
import { Fragment, type ReactNode } from 'react'
import { ResizableHandle, ResizablePanel, ResizablePanelGroup } from './panels'

export interface CanvasPanel {
  readonly id: string
  readonly node: ReactNode
  /** In px. */
  readonly minSize?: number
  readonly defaultSize?: number
}

export interface CanvasColumn {
  readonly id: string
  readonly panels: readonly CanvasPanel[]
  /**
   * Without one a column gets 220, and a panel 120.
   */
  readonly minSize?: number
  readonly defaultSize?: number
}

export interface CanvasLayoutProps {
  columns: readonly CanvasColumn[]
  /** The panel that takes the whole area. */
  expandedId?: string | null
  className?: string
}

/** Columns of stacked panels, all of which a person sizes. */
export function CanvasLayout({ columns, expandedId, className }: CanvasLayoutProps) {
  // Empty columns go first, so they take no room and leave no gap beside nothing.
  const filled = columns.filter(({ panels }) => panels.length > 0)
  // An id that no panel has, or none at all, finds nothing, and the columns are drawn.
  const expanded = filled.flatMap(({ panels }) => panels).find(({ id }) => id === expandedId)
  // The panel's node gets a different parent here, so React mounts it anew and its state is lost
  // on expanding and on going back.
  if (expanded) {
    return (
      <div data-slot="canvas-layout" data-expanded={expanded.id} className={cn('size-full', className)}>
        {expanded.node}
      </div>
    )
  }
  return (
    <ResizablePanelGroup orientation="horizontal" data-slot="canvas-layout" className={className}>
      {filled.map((column, index) => (
        <Fragment key={column.id}>
          {index > 0 && <Gap between="column" />}
          <ResizablePanel id={column.id} minSize={column.minSize ?? 220} defaultSize={column.defaultSize}>
            <ResizablePanelGroup orientation="vertical" data-canvas-column={column.id}>
              {column.panels.map((panel, row) => (
                <Fragment key={panel.id}>
                  {row > 0 && <Gap between="row" />}
                  <ResizablePanel id={panel.id} minSize={panel.minSize ?? 120} defaultSize={panel.defaultSize}>
                    {panel.node}
                  </ResizablePanel>
                </Fragment>
              ))}
            </ResizablePanelGroup>
          </ResizablePanel>
        </Fragment>
      ))}
    </ResizablePanelGroup>
  )
}

const Gap = ({ between }: { between: 'column' | 'row' }) => (
  <ResizableHandle
    size="md"
    data-canvas-gap={between}
    aria-label={between === 'column' ? 'Resize the columns' : 'Resize the panels'}
    className="bg-transparent data-[separator=active]:bg-foreground/25 data-[separator=focus]:bg-foreground/25 data-[separator=hover]:bg-foreground/15"
  />
)
