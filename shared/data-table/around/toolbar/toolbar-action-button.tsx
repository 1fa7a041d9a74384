import { useInsideTools } from '@quendal/data-table/around/tools/inside-tools'
import { Button } from '@quendal/design-system/control-button'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { type ReactNode, useRef } from 'react'

interface ToolbarActionButtonProps {
  ariaLabel: string
  tooltip?: string
  /** The tooltip says why. */
  disabled?: boolean
  busy?: boolean
  onClick(): unknown
  onApproach?(): void
  /** Its icon. */
  children: ReactNode
}

/** One action of a table's toolbar. In a menu or a sheet of tools, its name stands beside the icon. */
export function ToolbarActionButton({ onApproach, ...action }: ToolbarActionButtonProps) {
  const { ariaLabel, tooltip = ariaLabel, disabled = false, busy = false, onClick, children } = action
  const { ToolbarAction } = useOrvekDataTableHost()
  const isInTools = useInsideTools()
  // Some go once they are pressed, such as the one that clears the filters.
  const place = useRef<HTMLDivElement>(null)
  useNextFocus(place, '[data-orvek-table-toolbar-action]')
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears that somebody comes near its button.
    <div
      ref={place}
      data-orvek-table-toolbar-action=""
      className={isInTools ? 'flex' : 'inline-flex'}
      onPointerEnter={onApproach}
      onFocus={onApproach}
    >
      {ToolbarAction && !isInTools ? (
        <HostBoundary what="toolbar action" part={ToolbarAction}>
          <ToolbarAction {...action} tooltip={tooltip} />
        </HostBoundary>
      ) : (
        <Button
          variant="quiet"
          icon={children}
          data-orvek-table-icon-action=""
          aria-label={isInTools ? undefined : ariaLabel}
          title={tooltip}
          disabledReason={disabled ? tooltip : undefined}
          busy={busy}
          className={isInTools ? 'w-full justify-start' : undefined}
          onClick={() => void onClick()}
        >
          {isInTools && ariaLabel}
        </Button>
      )}
    </div>
  )
}
