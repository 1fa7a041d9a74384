import { UnboundCopyControls } from '@quendal/design-system/copy-buttons'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import {
  type TableRowBrivel,
  TableRowBrivelContext,
  useOrvekDataTableHost,
} from '@quendal/design-system/table-contexts'
import { lazyWithRecovery } from '@quendal/kit/lazy'
import {
  type ComponentType,
  type ReactNode,
  type Ref,
  Suspense,
  useCallback,
  useEffect,
  useMemo,
  useState,
} from 'react'

export interface RowCopy {
  /** A value, or a function that makes it when the copy happens. */
  readonly data: unknown
  readonly dataType: string
  readonly label: string
  readonly sourceId?: string
  readonly disabled?: boolean
}

export interface CopyController {
  mountPalette: TableRowBrivel['mountMenu']
  /** Readies the first way to copy. */
  preparePrimary?(options: { readonly restoreFocus?: HTMLElement | null }): unknown
}

export interface CopyControlsProps extends RowCopy {
  triggerHidden: boolean
  controllerRef: Ref<CopyController>
}

interface RowBrivelLauncherProps {
  copy: RowCopy
  placement: 'menu' | 'inline'
  /** The table's controls of the row. */
  controls: object
  children?: ReactNode
}

// The menu brings the item menu along, and most rows have one of their own.
const CopyHostingMenu = lazyWithRecovery(async () => ({
  default: (await import('@quendal/design-system/row-actions/overflow-menu')).CopyHostingMenu,
}))

const NO_MENU =
  'OrvekDataTable rowCopyPlacement=\'menu\' found no ItemMenu in rowActions; drawing a "⋯" that holds the copy.'

/** Whether the row has to draw a menu itself, since its copy goes into one and none has come. */
function useLacksMenu(placement: RowBrivelLauncherProps['placement'], ready: boolean): boolean {
  const [lacksMenu, setLacksMenu] = useState(false)
  const isWaiting = placement === 'menu' && !ready && !lacksMenu
  useEffect(() => {
    if (!isWaiting) return
    // A menu in the row says that it is there right after the row was drawn.
    const timer = setTimeout(() => {
      console.warn(NO_MENU)
      setLacksMenu(true)
    })
    return () => clearTimeout(timer)
  }, [isWaiting])
  return lacksMenu
}

/** Lets a menu inside draw the host's copy palette. The host's controls are mounted once a menu says it is there. */
export function RowBrivelLauncher({ copy, placement, controls, children }: RowBrivelLauncherProps) {
  const CopyControls = useOrvekDataTableHost().CopyControls as ComponentType<CopyControlsProps> | undefined
  const [ready, setReady] = useState(false)
  const lacksMenu = useLacksMenu(placement, ready)
  // State and no reference: controls that load on demand come late, and the menu must then ask again.
  const [controller, setController] = useState<CopyController | null>(null)
  const activate = useCallback(() => setReady(true), [])
  const mountMenu = useCallback<TableRowBrivel['mountMenu']>(
    (...place) => controller?.mountPalette(...place),
    [controller],
  )
  const isOff = copy.disabled === true
  const prepare = useCallback(
    async (restoreFocus?: HTMLElement | null) => {
      if (isOff) throw new Error('Brivel is disabled for this record.')
      if (!controller) throw new Error('Brivel is unavailable because its launcher did not mount.')
      return controller.preparePrimary?.(restoreFocus ? { restoreFocus } : {})
    },
    [isOff, controller],
  )
  const row = useMemo(
    () => ({ copy, controls, placement, ready, activate, mountMenu, prepare }),
    [copy, controls, placement, ready, activate, mountMenu, prepare],
  )
  // Made once for each copy, or controls that hand out a new controller at every draw would never come to rest.
  const hostControls = useMemo(
    () =>
      CopyControls ? (
        <CopyControls {...copy} triggerHidden={ready} controllerRef={setController} />
      ) : (
        <UnboundCopyControls />
      ),
    [CopyControls, copy, ready],
  )
  return (
    <TableRowBrivelContext value={row}>
      {children}
      {lacksMenu && (
        <Suspense fallback={null}>
          <CopyHostingMenu actions={[]} label={`Actions for ${copy.label}`} />
        </Suspense>
      )}
      {(ready || lacksMenu) && <HostBoundary what="copy controls">{hostControls}</HostBoundary>}
    </TableRowBrivelContext>
  )
}
