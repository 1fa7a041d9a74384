// The copy and export control of tables, which the page around them brings.
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { type OrvekDataTableHostBindings, useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { globalSlot } from '@quendal/kit/global-slot'
import { type ComponentType, useEffect } from 'react'

/** A copy as a model reads it. */
export interface AgentCopyPayload {
  readonly kind: string
  readonly location: string
  readonly description: string
  readonly data: unknown
  readonly summary: string
  readonly attributes?: Readonly<Record<string, unknown>>
  readonly context?: unknown
}

export interface CopyControlsSettings {
  readonly size?: 'icon' | 'xs' | 'sm' | 'toolbar'
  /** Tells this control from the others of the page. */
  readonly sourceId: string
  readonly label: string
  readonly dataType?: string
  readonly human?: () => string
  readonly json?: () => unknown
  readonly data?: () => unknown
  readonly agent?: () => AgentCopyPayload
  readonly export?: {
    readonly items: readonly unknown[]
    sheetRows?(): readonly unknown[]
    sheetColumns?(): readonly { readonly id: string; readonly label: string }[]
  }
  readonly className?: string
  readonly disabled?: boolean
}

type HostControls = ComponentType<CopyControlsSettings & { primarySource?: 'table' }>

export const hasCopyControls = (host: OrvekDataTableHostBindings) => host.CopyControls !== undefined

/** Tells the developer once that nothing on this page can be copied so. */
export function UnboundCopyControls() {
  useEffect(() => {
    const told = globalSlot('quendal.design-system.unbound-copy-controls', () => ({ yet: false }))
    if (!told.yet) console.error('OrvekDataTable copy controls are unbound: set OrvekDataTableHost.CopyControls.')
    told.yet = true
  }, [])
  return null
}

/** Draws the page's copy controls. */
export function DeferredCopyButtons(settings: CopyControlsSettings) {
  const CopyControls = useOrvekDataTableHost().CopyControls as HostControls | undefined
  if (!CopyControls) return <UnboundCopyControls />
  return (
    <HostBoundary what="copy controls">
      <CopyControls {...settings} {...(settings.export?.sheetRows && { primarySource: 'table' })} />
    </HostBoundary>
  )
}
