import { sharedContext } from '@quendal/kit/shared-context'
import { ShowNotice } from '@quendal/rich-content/blocks/failures/stopped-notice'
import { type ReactNode, use, useState } from 'react'

/** Whether frames wait for a press. Any framed page can count those of the window, and would know what opens for the person. */
export const FramesWaitContext = sharedContext('@quendal/rich-content/frames-wait', false)

const WAITS = 'Once this is shown, the page around it can tell that you may see it.'

interface FrameOnceWantedProps {
  readonly what?: 'page' | 'picture'
  readonly children: ReactNode
}

/** Around every frame that shows a document. */
export function FrameOnceWanted({ what = 'page', children }: FrameOnceWantedProps) {
  const waits = use(FramesWaitContext)
  const [isWanted, setWanted] = useState(false)
  if (waits && !isWanted) return <ShowNotice says={WAITS} what={what} onShow={() => setWanted(true)} />
  return <FramesWaitContext value={false}>{children}</FramesWaitContext>
}
