import { type ReactNode, use } from 'react'
import { FramesWaitContext } from './frame-once-wanted'
import { RenderBlockDepthContext } from './limits'

/** Marks what lies in another organization than the applet around it, whose author need not belong there. */
export const APPLET_ELSEWHERE = 'data-applet-elsewhere'

export function AppletElsewhere({ children }: { children: ReactNode }) {
  const isInFramedPage = use(RenderBlockDepthContext) > 0
  return (
    <div {...{ [APPLET_ELSEWHERE]: '' }} className="contents">
      <FramesWaitContext value={isInFramedPage}>{children}</FramesWaitContext>
    </div>
  )
}
