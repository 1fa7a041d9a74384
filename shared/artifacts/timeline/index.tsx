import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, artifactStateKey, resolveArtifactData } from '@quendal/rich-content/artifacts/data'
import { UnreadableArtifact } from '@quendal/rich-content/artifacts/shell'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { readableJson } from '@quendal/rich-content/json-text'
import { Suspense, useMemo } from 'react'
import { TimelineBlock } from './timeline-block'
import { normalizeTimeline, type TimelineReading } from './timeline-data'

const UNREADABLE: TimelineReading = { error: 'Its text could not be read.' }

/** What happens when, as a list that a person ticks. */
export default function TimelineArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive = false, taskId, artifactId } = props
  const unifiedBlocks = useUnifiedBlocks()
  const reading = useMemo(() => {
    const source = resolveArtifactData({ serverData, data, raw })
    return source == null ? UNREADABLE : normalizeTimeline(source, { unifiedBlocks })
  }, [serverData, data, raw, unifiedBlocks])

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
  const text = [data, raw].find((source) => typeof source === 'string')
  const source = text ?? readableJson(serverData ?? data ?? null)
  const isBlank = source.trim() === '' || source === 'null'
  return isBlank ? null : <UnreadableArtifact canvasType="timeline" reason={reading.error} source={source} />
}
