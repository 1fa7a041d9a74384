import { readHostCapability, warnHostMissing } from '@quendal/rich-content/host'
import { hasKindDataClient } from '@quendal/rich-content/kinds/data'
import type { ComponentResolver } from '../components'
import { KindComponentOverlayLoader, type OverlayPorts, type OverlayViewer } from './overlay-loader'
import { readOverlayRows } from './overlay-rows'
import { ViewerOrganizations } from './viewer-organizations'

function viewerNow(): OverlayViewer {
  return {
    userId: readHostCapability('kindViewer')?.actorId() ?? null,
    laneOpen: readHostCapability('adminLaneOpen')?.() === true,
  }
}

/** Keeps the views of the viewer's own over those of the resolver. Its registry calls `sync` whenever it reads. */
export function createKindComponentOverlay(
  target: ComponentResolver,
  { reportError }: Pick<OverlayPorts, 'reportError'>,
) {
  const organizations = new ViewerOrganizations()
  const readOrganizationIds = () => organizations.read()
  const loader = new KindComponentOverlayLoader(target, {
    viewer: viewerNow,
    readOrganizationIds,
    readRows: readOverlayRows,
    reportError,
  })
  let isWatching = false

  function watchViewer(): void {
    const viewer = readHostCapability('kindViewer')
    if (!viewer && hasKindDataClient()) {
      warnHostMissing('kindViewer', 'the kind-component overlay knows no viewer (no personal or organization view)')
    }
    // Later, since the host is in the middle of its own change.
    if (!isWatching) isWatching = Boolean(viewer?.subscribe?.(() => void setTimeout(() => loader.sync())))
  }

  return {
    /** `fromMiss`: a view was expected and not there, so the organizations are read anew as well. */
    sync(force = false, fromMiss = false): Promise<void> {
      if (fromMiss) organizations.askDatabaseNext()
      watchViewer()
      organizations.watch(() => void loader.sync(true))
      return loader.sync(force)
    },
  }
}
