import { HostBoundary } from '@quendal/design-system/host-boundary'
import {
  type TableRowBrivel,
  TableRowBrivelContext,
  useOrvekDataTableHost,
} from '@quendal/design-system/table-contexts'
import { type ComponentType, type ReactNode, type Ref, useCallback, useMemo, useState } from 'react'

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
}

/** What the host's `CopyControls` are given. */
export interface CopyControlsProps extends RowCopy {
  triggerHidden: boolean
  controllerRef: Ref<CopyController>
}

export interface RowBrivelLauncherProps {
  copy: RowCopy
  placement: 'menu' | 'inline'
  /** The table's controls of the row. */
  controls: object
  children?: ReactNode
}

/** Lets a menu inside draw the host's copy palette. The host's controls are mounted once a menu says it is there. */
export function RowBrivelLauncher({ copy, placement, controls, children }: RowBrivelLauncherProps) {
  const CopyControls = useOrvekDataTableHost().CopyControls as ComponentType<CopyControlsProps> | undefined
  const [ready, setReady] = useState(false)
  // State and no reference: controls that load on demand come late, and the menu must then ask again.
  const [controller, setController] = useState<CopyController | null>(null)
  const activate = useCallback(() => setReady(true), [])
  const mountMenu = useCallback<TableRowBrivel['mountMenu']>(
    (...place) => controller?.mountPalette(...place),
    [controller],
  )
  const row = useMemo(
    () => ({ copy, controls, placement, ready, activate, mountMenu }),
    [copy, controls, placement, ready, activate, mountMenu],
  )
  // Made once for each copy, or controls that hand out a new controller at every draw would never come to rest.
  const hostControls = useMemo(
    () => CopyControls && <CopyControls {...copy} triggerHidden controllerRef={setController} />,
    [CopyControls, copy],
  )
  return (
    <TableRowBrivelContext value={row}>
      {children}
      {ready && <HostBoundary what="copy controls">{hostControls}</HostBoundary>}
    </TableRowBrivelContext>
  )
}
