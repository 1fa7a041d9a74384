/*
 * Takes a presentation from its arrived data to the drawn deck, or to a loader or the unread text
 * while there is none. The index of the current slide lives in the kept state, and `SlideDeckView`
 * reports each change back to it.
 */
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import {
  type ArtifactProps,
  artifactStateKey,
  resolveStreamingArtifactData,
} from '@quendal/rich-content/artifacts/data'
import { useMemo } from 'react'
import { parseArrivedJson } from '../arrived-value'
import { useKeptState } from '../kept-state'
import { UnreadText } from '../unread-text'
import { readDeck } from './deck-data'
import { SlideDeckView } from './slide-deck-view'

/**
 * Anything but a whole number opens the first slide. The range isn't checked here, so a kept index
 * can lie beyond a deck that has become shorter.
 */
const readCurrentSlide = ({ currentSlide }: Readonly<Record<string, unknown>>): number =>
  Number.isInteger(currentSlide) ? Number(currentSlide) : 0

export default function PresentationArtifact(props: ArtifactProps) {
  const { raw, data, serverData, taskId, artifactId, conversationId, messageId, blockIndex } = props
  const { isStreamActive = false } = props
  const { ready, state, change } = useKeptState(readCurrentSlide)
  // Reads the deck again only when one of its sources changes, not when the person turns to
  // another slide.
  const deck = useMemo(
    () => readDeck(resolveStreamingArtifactData({ serverData, data, raw, isStreamActive }, parseArrivedJson)),
    [serverData, data, raw, isStreamActive],
  )
  // Only a finished stream counts as unreadable. While it runs, a missing deck just means that too
  // little has arrived, and the loader below shows.
  if (!deck && !isStreamActive) return <UnreadText canvasType="presentation" {...{ raw, data, serverData }} />
  if (!deck || !ready) return <OrvekMiniLoader />
  // `taskId` is replaced by the key from `artifactStateKey`. The object given to `change` has to
  // keep the name `currentSlide`, which `readCurrentSlide` looks for.
  return (
    <SlideDeckView
      {...{ deck, artifactId, conversationId, messageId, blockIndex }}
      taskId={artifactStateKey(taskId, artifactId)}
      currentSlide={state}
      onCurrentSlide={(currentSlide) => change(() => ({ currentSlide }))}
    />
  )
}
