import type { AppletLayout } from '@quendal/applets/contract'
import { AppletFrame } from '@quendal/applets/kit/frame/applet-frame'
import { AppletPartBoundary } from '@quendal/applets/kit/frame/part-boundary'
import { LayoutView } from '@quendal/applets/kit/layouts/layout-view'
import type { ReactNode } from 'react'
import type { MountResult } from './mount-options'
import type { MountedApplet } from './mounted-applet'

/** An applet without code, drawn by a ready-made form or chat. */
export function mountLayoutApplet(
  { channel, record, trust, where, options }: Omit<MountedApplet, 'scope'>,
  layout: AppletLayout,
): MountResult {
  const { frame, renderProposingRun = frame?.renderRun } = options
  const renderRun = trust.offers === 'never' ? frame?.renderRun : renderProposingRun
  function Applet(): ReactNode {
    return (
      <AppletFrame host={channel} {...frame} renderRun={renderRun}>
        <AppletPartBoundary channel={channel} where={where}>
          <LayoutView layout={layout} />
        </AppletPartBoundary>
      </AppletFrame>
    )
  }
  Applet.displayName = `Applet(${record.slug}:${layout.kind})`
  return { ok: true, Component: Applet, unresolved: [] }
}
