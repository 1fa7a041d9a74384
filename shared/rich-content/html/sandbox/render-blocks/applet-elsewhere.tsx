import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'
import { RenderBlockDepthContext } from './limits'

/** Marks what lies in another organization than the applet around it, whose author need not belong there. */
export const APPLET_ELSEWHERE = 'data-applet-elsewhere'

/** Whether frames wait for a press. Any framed page can count those of the window, and would know what opens for the person. */
export const FramesWaitContext = sharedContext('@quendal/rich-content/frames-wait', false)

export function AppletElsewhere({ children }: { children: ReactNode }) {
  const isInFramedPage = use(RenderBlockDepthContext) > 0
  return (
    <div {...{ [APPLET_ELSEWHERE]: '' }} className="contents">
      <FramesWaitContext value={isInFramedPage}>{children}</FramesWaitContext>
    </div>
  )
}
