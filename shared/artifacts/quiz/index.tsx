/*
 * Picks the quiz out of whichever source the artifact has and shows it, a loader or the unread
 * text. The quiz is read again when a source, the streaming state or the unified setting changes.
 */
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import {
  type ArtifactProps,
  artifactStateKey,
  resolveStreamingArtifactData,
} from '@quendal/rich-content/artifacts/data'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { useMemo } from 'react'
import { parseArrivedJson } from '../arrived-value'
import { UnreadText } from '../unread-text'
import { quizDataOf } from './quiz-data'
import { QuizView } from './quiz-view'

export default function QuizArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive = false, taskId, artifactId } = props
  const isUnified = useUnifiedBlocks()
  const quiz = useMemo(() => {
    const sources = { serverData, data, raw, isStreamActive }
    // Of an answer that broke off, the questions that had arrived: somebody may be in the middle of them.
    return quizDataOf(resolveStreamingArtifactData(sources, parseArrivedJson), isUnified)
  }, [serverData, data, raw, isStreamActive, isUnified])

  // The quiz is checked before the stream, so questions that have arrived can be answered while
  // others still come. The loader shows only as long as there are none, and the unread text only
  // once the stream is over.
  if (quiz) return <QuizView {...props} quizData={quiz} taskId={artifactStateKey(taskId, artifactId)} />
  if (isStreamActive) return <OrvekMiniLoader />
  return <UnreadText canvasType="quiz" {...{ raw, data, serverData }} />
}
