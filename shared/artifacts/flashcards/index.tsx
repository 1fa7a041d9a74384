/*
 * Decides what a flashcard set is drawn as: the canvas view of the application, the interactive
 * block, a notice with the unread text, or nothing. The id and the set are worked out first from
 * props that may overlap, and the choices below depend on both. Streaming matters throughout,
 * since a set that is still arriving must not be reported as unreadable.
 */
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { isRecord } from '@quendal/kit/unknown-value'
import {
  type ArtifactProps,
  artifactIdOf,
  artifactStateKey,
  isArtifactUuid,
  resolveArtifactData,
} from '@quendal/rich-content/artifacts/data'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { FlashcardsCanvasView } from '@quendal/rich-content/blocks/app-bindings/learning'
import { Suspense, useMemo } from 'react'
import { parseArrivedJson } from '../arrived-value'
import { UnreadText } from '../unread-text'
import { readCards, writtenCards } from './flashcard-set'
import { FlashcardsBlock } from './flashcards-block'

export default function FlashcardsArtifact(props: ArtifactProps) {
  const {
    raw = '',
    data,
    serverData,
    metadata,
    mode,
    isStreamActive = false,
    taskId,
    conversationId,
    messageId,
  } = props
  const hasCanvasView = useHasAppBinding('FlashcardsCanvasView')
  const namedId = artifactIdOf(data)
  // A UUID in the props wins, then the id named in the data. A prop that is no UUID is used only
  // when the data names none.
  const artifactId = isArtifactUuid(props.artifactId?.trim()) ? props.artifactId : (namedId ?? props.artifactId)
  const content = typeof data === 'string' ? data : raw
  const set = useMemo(() => {
    // The data of a saved set holds only its id.
    const isServedAlone = isStreamActive || namedId !== undefined
    // Text that is still arriving is not parsed here: during a stream only serverData counts. A
    // bare array is taken as the cards.
    const value = resolveArtifactData(isServedAlone ? { serverData } : { serverData, data, raw }, parseArrivedJson)
    return isRecord(value) ? value : Array.isArray(value) ? { cards: value } : undefined
  }, [serverData, data, raw, isStreamActive, namedId])

  if (mode === 'canvas' && hasCanvasView) {
    return (
      <Suspense fallback={<OrvekMiniLoader />}>
        <FlashcardsCanvasView
          {...{ artifactId, serverData: set, conversationId, messageId }}
          {...(content && { content })}
        />
      </Suspense>
    )
  }
  if (!content && !set) return null
  // The cards of a saved set may still be on their way, and a new set may have none yet.
  const isEmpty = namedId !== undefined || writtenCards(set)?.length === 0
  // Unread means that the stream has ended, something was given, and still no card came of it. A
  // saved set known by its id and a list written as empty go on to the block.
  const isUnread = !isStreamActive && !isEmpty && readCards(set).length === 0
  if (isUnread) return <UnreadText canvasType="flashcards" {...{ raw, data, serverData }} />
  return (
    <FlashcardsBlock
      {...{ content, set, artifactId, conversationId, messageId }}
      blockIndex={props.blockIndex}
      stateKey={artifactStateKey(taskId, artifactId)}
      isArriving={isStreamActive && metadata?.isComplete !== true}
    />
  )
}
