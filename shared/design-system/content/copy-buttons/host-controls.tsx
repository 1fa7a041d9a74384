import { HostBoundary } from '@quendal/design-system/host-boundary'
import { type OrvekDataTableHostBindings, useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { globalSlot } from '@quendal/kit/global-slot'
import { type ComponentType, Suspense, useEffect } from 'react'
import type { CopyControlsSettings } from './settings'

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

/** The copy controls that the page brings, at once. */
export function HostCopyControls(settings: CopyControlsSettings) {
  const CopyControls = useOrvekDataTableHost().CopyControls as HostControls | undefined
  if (!CopyControls) return <UnboundCopyControls />
  return (
    <HostBoundary what="copy controls">
      {/* Controls that are still loaded would take what is around them out of the page. */}
      <Suspense fallback={null}>
        <CopyControls {...settings} {...(settings.export?.sheetRows && { primarySource: 'table' })} />
      </Suspense>
    </HostBoundary>
  )
}
