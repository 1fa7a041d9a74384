/*
 * Draws one table action, with the host's component where there is one and otherwise with
 * `TableIconButton`. The host's part gets only the shared action props; `compact` and
 * `fallbackClassName` affect our own button alone.
 */
import { cn } from '@quendal/design-system/cn'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import type { OrvekDataTableHostBindings, TableToolbarActionProps } from '@quendal/design-system/table-contexts'
import { TableIconButton } from './table-icon-button'

export interface TableActionProps extends TableToolbarActionProps {
  /** Draws the action in the page's own way. */
  HostAction?: OrvekDataTableHostBindings['ToolbarAction']
  /** Why it can't be pressed just now. */
  disabledHint?: string
  visibilityClassName?: string
  /** Of our own button. */
  fallbackClassName?: string
  compact?: boolean
}

/** One action of a table's footer or toolbar. */
export function TableAction(props: TableActionProps) {
  const { HostAction, disabledHint, visibilityClassName = 'inline-flex', fallbackClassName, compact, ...action } = props
  const { ariaLabel, disabled, busy, active, onClick, children } = action
  if (HostAction) {
    // While the action is disabled, its reason goes before the tooltip, and the name is the last
    // resort. An enabled action never shows the hint.
    const tooltip = (disabled && disabledHint) || action.tooltip || ariaLabel
    // The host's component isn't given the visibility class, so this wrapper has to carry it.
    return (
      <span data-orvek-table-icon-action="" className={visibilityClassName}>
        <HostBoundary what="toolbar action" part={HostAction}>
          <HostAction {...action} tooltip={tooltip} />
        </HostBoundary>
      </span>
    )
  }
  // `tooltip` isn't passed on here, as our own button makes its title from the label and the hint.
  return (
    <TableIconButton
      label={ariaLabel}
      disabledHint={disabledHint}
      visibilityClassName={visibilityClassName}
      className={cn(compact && 'h-6 min-w-6 px-1', fallbackClassName)}
      variant={active ? 'primary' : 'quiet'}
      {...{ disabled, busy, active, onClick, children }}
    />
  )
}
