import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, artifactStateKey } from '@quendal/rich-content/artifacts/data'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { Suspense, useMemo } from 'react'
import { arrivedValue } from '../arrived-value'
import { NOT_READ, UnreadText } from '../unread-text'
import { TimelineBlock } from './timeline-block'
import { normalizeTimeline } from './timeline-data'

export default function TimelineArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive = false, taskId, artifactId } = props
  const unifiedBlocks = useUnifiedBlocks()
  const reading = useMemo(() => {
    const source = arrivedValue({ serverData, data, raw, isStreamActive })
    return source == null ? { error: NOT_READ } : normalizeTimeline(source, { unifiedBlocks })
  }, [serverData, data, raw, isStreamActive, unifiedBlocks])

  if ('timeline' in reading) {
    return (
      <Suspense fallback={<OrvekMiniLoader />}>
        <TimelineBlock
          timeline={reading.timeline}
          source={raw}
          taskId={artifactStateKey(taskId, artifactId)}
          artifactId={artifactId}
          conversationId={props.conversationId}
          messageId={props.messageId}
          blockIndex={props.blockIndex}
        />
      </Suspense>
    )
  }
  // What still arrives may have no event yet.
  if (isStreamActive) return <OrvekMiniLoader />
  return <UnreadText canvasType="timeline" reason={reading.error} {...{ raw, data, serverData }} />
}
