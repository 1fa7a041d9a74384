// What a data table offers the menus and cards in its rows. The table itself comes later and provides them.

import type { DataAttributes } from '@quendal/design-system/attributes'
import type { CommandItem, MenuIcon, MenuSection } from '@quendal/design-system/item-menu/entries'
import type { RowDensity } from '@quendal/design-system/table/list-tokens'
import { sharedContext } from '@quendal/kit/shared-context'
import {
  type ComponentType,
  type MouseEventHandler,
  type ReactNode,
  use,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react'

export interface TableNotify {
  success(title: string, options?: { readonly description?: string }): void
  error(title: string, options?: { readonly description?: string }): void
}

/** Where a record can be seen. */
interface EntityDoors {
  readonly href?: string
  readonly canPeek?: boolean
  readonly peekKind?: string
  /** What else the record offers. */
  readonly menu?: readonly CommandItem[]
}

export type TableMenuIcon = ComponentType<{ name: string; className?: string }>

export interface TableToolbarActionProps {
  ariaLabel: string
  tooltip?: string
  disabled?: boolean
  busy?: boolean
  active?: boolean
  onClick(): unknown
  children?: ReactNode
}

export interface TableWindowPanelProps {
  id: string
  title?: ReactNode
  /** Brings an open window to the front whenever it changes. */
  openRequest?: number
  /** In pixels. */
  width?: number
  height?: number
  minWidth?: number
  minHeight?: number
  actionsRight?: ReactNode
  sidebar?: ReactNode
  sidebarDefaultSize?: number
  sidebarMinSize?: number
  look?: string
  onClose(): void
  children?: ReactNode
}

/** A section of what a right click offers. */
export interface TableMenuSection extends MenuSection {
  readonly title?: string
  /** It stands before what the page offers anywhere. */
  readonly primary?: boolean
}

export interface TableContextMenuBoundaryProps {
  label: string
  sections(target: { readonly tableId: string; readonly rowId: string }): readonly TableMenuSection[]
  children?: ReactNode
}

/** What a table offers for one row, wherever in it somebody asks for a menu. */
export interface TablePressedRow {
  readonly controls: TableRowControls
  readonly actions: readonly RowAction[]
  /** As a press on the row does. */
  open?(): void
  /** The row as people read it. */
  text?(): string
}

/** What the page around binds into all its tables. What it leaves out, tables do without or in their own way. */
export interface OrvekDataTableHostBindings {
  /** For tables that name none. */
  defaultDensity?: RowDensity
  /** For tables that name none. "menu" also draws the controls at once, not when they are approached. */
  defaultCopyPlacement?: 'menu' | 'inline'
  /** Goes to an address of the application. */
  navigate?(address: string): unknown
  notify?: TableNotify
  Link?: ComponentType<{ href: string; className?: string; onClick?: MouseEventHandler; children?: ReactNode }>
  MenuIcon?: TableMenuIcon
  ToolbarAction?: ComponentType<TableToolbarActionProps>
  WindowPanel?: ComponentType<TableWindowPanelProps>
  JsonViewer?: ComponentType<{ data: unknown }>
  CopyControls?: ComponentType<never>
  /** Gets the properties of a drill's chart. */
  DrillChart?: ComponentType<never>
  ContextMenuBoundary?: ComponentType<TableContextMenuBoundaryProps>
  /**
   * The menu of a row, a cell, a column, a selection or a table that has none of its own. With a row or a cell comes what
   * the table offers there.
   */
  createDefaultMenuContext?(payload: { readonly level: string }, row?: TablePressedRow): unknown
  resolveEntityDoors?(token: string, id: string, href?: string): EntityDoors | null | undefined
  ResourcePeek?: ComponentType<{ kind: string; id: string; href?: string; onClose(): void }>
  EntityRef?: ComponentType<{
    token: string
    id: string
    className?: string
    openInNewTab?: boolean
    alwaysShowActions?: boolean
    children?: ReactNode
  }>
}

export interface TableRowControls {
  beginEdit?(): unknown
  saveEdits?(): unknown
  cancelEdits?(): unknown
}

/** What every table lets the actions of a row do, beside the changes above. */
export interface TableRecordControls {
  closeDetail(): void
  openDetail(): void
  openWindow(): void
  closeWindow(): void
  readonly hasPendingEdits: boolean
  discardPendingEdits(): void
}

const nothing = () => {}

/** All that the actions of a row can do with it. What doesn't apply to the row is absent. */
export interface RecordControls extends TableRecordControls, TableRowControls {
  readonly isExpanded?: boolean
  toggleExpanded?(): void
}

/** For rows that have no details, windows or edits. */
export const INERT_ROW_CONTROLS: TableRecordControls = {
  closeDetail: nothing,
  openDetail: nothing,
  openWindow: nothing,
  closeWindow: nothing,
  hasPendingEdits: false,
  discardPendingEdits: nothing,
}

export interface TableRowBrivel {
  /** A menu has taken the row's copy. */
  readonly ready: boolean
  readonly copy: { readonly disabled?: boolean }
  activate(): void
  /** Has the row draw its output options into the element; null takes them away. */
  mountMenu(element: HTMLElement | null, close?: () => void, restoreFocus?: () => void): void
  /** Readies the row's first way to copy; the keyboard goes back to the element. It rejects with a sentence. */
  prepare?(restoreFocus?: HTMLElement | null): Promise<unknown>
}

export interface RowAction {
  readonly id: string
  readonly label: string
  readonly icon?: ComponentType<{ className?: string; 'aria-hidden'?: boolean }>
  readonly disabled?: boolean
  readonly loading?: boolean
  readonly tone?: string
  readonly dataAttributes?: DataAttributes
  /** False leaves the action out of menus. */
  readonly applies?: boolean
  onClick(): unknown
}

interface TableRowMenuActions {
  readonly actions: readonly RowAction[]
  /** Tells the row that a menu shows the actions, so that it draws no strip of them itself. */
  claim(): void
}

export const OrvekDataTableHost = sharedContext<OrvekDataTableHostBindings>(
  'quendal.design-system.table-host-context',
  {},
)
export const TableRowControlsContext = sharedContext<TableRowControls | null>(
  'quendal.design-system.table-row-controls-context',
  null,
)
export const TableRowBrivelContext = sharedContext<TableRowBrivel | null>(
  'quendal.design-system.table-row-brivel-context',
  null,
)
export const TableRowMenuActionsContext = sharedContext<TableRowMenuActions | null>(
  'quendal.design-system.table-row-menu-actions-context',
  null,
)

export const useOrvekDataTableHost = (): OrvekDataTableHostBindings => use(OrvekDataTableHost)
export const useTableRowControls = (): TableRowControls | null => use(TableRowControlsContext)
export const useTableRowBrivel = (): TableRowBrivel | null => use(TableRowBrivelContext)

export const TableRowControlsProvider = TableRowControlsContext.Provider
export const TableRowBrivelProvider = TableRowBrivelContext.Provider

interface RowMenuActionsProviderProps {
  actions: readonly RowAction[]
  /** The same actions as icons. They go for good once a menu inside shows them. */
  strip?: ReactNode
  children?: ReactNode
}

/** Offers the actions of a row to the menus inside. */
export function RowMenuActionsProvider({ actions, strip, children }: RowMenuActionsProviderProps) {
  const [isClaimed, setClaimed] = useState(false)
  const offered = useMemo(() => ({ actions, claim: () => setClaimed(true) }), [actions])
  return (
    <TableRowMenuActionsContext value={offered}>
      {children}
      {!isClaimed && strip}
    </TableRowMenuActionsContext>
  )
}

const NO_ACTIONS: readonly RowAction[] = []

export function useRowMenuActions(claim = true): readonly RowAction[] {
  const provided = use(TableRowMenuActionsContext)
  const claimActions = claim ? provided?.claim : undefined
  useLayoutEffect(() => void claimActions?.(), [claimActions])
  return provided?.actions ?? NO_ACTIONS
}

/** One for each icon: a wrapper made anew would mount its icon anew at every redraw. */
const hiddenIcons = new WeakMap<object, MenuIcon>()

function hiddenIconOf(Icon: NonNullable<RowAction['icon']>): MenuIcon {
  const Hidden: MenuIcon = hiddenIcons.get(Icon) ?? (({ className }) => <Icon aria-hidden className={className} />)
  hiddenIcons.set(Icon, Hidden)
  return Hidden
}

export function toRowMenuItem(action: RowAction): CommandItem {
  const { id, label, icon, disabled, loading, tone, dataAttributes } = action
  return {
    id,
    label,
    icon: icon && hiddenIconOf(icon),
    disabled: Boolean(disabled || loading),
    tone: tone === 'destructive' ? 'destructive' : 'default',
    ...(dataAttributes && { dataAttributes }),
    onSelect: () => action.onClick(),
  }
}
