import { tableLookMarks, useTableDensity } from '@quendal/data-table/table/look/table-look'
import { TableWindow } from '@quendal/data-table/table/panels/table-window'
import { cn } from '@quendal/design-system/cn'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { EyeGlyph, PencilGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { RowInspector } from './row-inspector'

type Tab = 'view' | 'edit'

interface RowWindowTabProps {
  active: boolean
  icon: ReactNode
  label: string
  onClick(): void
}

function RowWindowTab({ active, icon, label, onClick }: RowWindowTabProps) {
  return (
    <button
      type="button"
      role="tab"
      aria-selected={active}
      className={cn(
        'focus-ring flex min-h-8 min-w-0 items-center gap-2 rounded-md px-2 text-start [&>svg]:size-4',
        active ? 'bg-accent font-medium text-accent-foreground' : 'text-muted-foreground hover:bg-accent/50',
      )}
      onClick={onClick}
    >
      {icon}
      <span className="truncate">{label}</span>
    </button>
  )
}

interface RowWindowProps {
  isOpen: boolean
  onClose(): void
  title?: ReactNode
  row?: unknown
  /** In place of everything else in the window. */
  children?: ReactNode
  /** The row's own fields when absent. */
  viewContent?: ReactNode
  editContent?: ReactNode
  defaultTab?: Tab
  headerActions?: ReactNode
  /** In pixels. */
  width?: number
  height?: number
  windowId?: string
  /** Another one brings the open window to the front. */
  openRequest?: number
}

/** A row in a window of its own, to look at and, where the host can, to edit. */
export function RowWindow({ isOpen, ...props }: RowWindowProps) {
  const { windowId, defaultTab, editContent } = props
  // Each window begins with its first tab.
  return isOpen ? <OpenWindow key={JSON.stringify([windowId, defaultTab, Boolean(editContent)])} {...props} /> : null
}

function OpenWindow(props: Omit<RowWindowProps, 'isOpen'>) {
  const { onClose, title = 'Row details', row, children, viewContent, editContent, headerActions, openRequest } = props
  const { width = 720, height = 560, windowId = 'orvek-data-row-window', defaultTab } = props
  const Panel = useOrvekDataTableHost().WindowPanel ?? TableWindow
  const density = useTableDensity()
  const hasTabs = Boolean(editContent) && !children
  const [tab, setTab] = useState<Tab>(defaultTab ?? (editContent ? 'edit' : 'view'))
  const body = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const element = body.current
    const around = element?.closest('[role=dialog]') ?? element?.parentElement
    if (!around?.contains(document.activeElement)) element?.focus({ preventScroll: true })
  }, [])

  const leave = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.defaultPrevented || isImeKey(event)) return
    event.preventDefault()
    event.stopPropagation()
    onClose()
  }
  const view = viewContent ?? <RowInspector row={row} />
  return (
    <Panel
      id={windowId}
      title={title}
      onClose={onClose}
      {...(openRequest !== undefined && { openRequest })}
      width={width}
      height={height}
      minWidth={420}
      minHeight={320}
      actionsRight={headerActions}
      look={density ? 'mac' : undefined}
      sidebarDefaultSize={140}
      sidebarMinSize={110}
      {...(hasTabs && {
        sidebar: (
          <nav aria-label="Row window tabs">
            <div role="tablist" aria-orientation="vertical" className="flex flex-col gap-0.5">
              <RowWindowTab active={tab === 'view'} icon={<EyeGlyph />} label="View" onClick={() => setTab('view')} />
              <RowWindowTab
                active={tab === 'edit'}
                icon={<PencilGlyph />}
                label="Edit"
                onClick={() => setTab('edit')}
              />
            </div>
          </nav>
        ),
      })}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only hears the Escape of what is in it. */}
      <div
        ref={body}
        tabIndex={-1}
        data-orvek-row-window-body=""
        {...tableLookMarks(density)}
        className="h-full min-h-0 overflow-y-auto outline-none"
        onKeyDown={leave}
      >
        {children ?? (hasTabs && tab === 'edit' ? editContent : view)}
      </div>
    </Panel>
  )
}
