import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import {
  type ArtifactProps,
  artifactStateKey,
  resolveStreamingArtifactData,
} from '@quendal/rich-content/artifacts/data'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { parseArrived } from '@quendal/rich-content/json-text/extract/broken-off'
import { parseJsonLenient } from '@quendal/rich-content/json-text/lenient'
import { useMemo } from 'react'
import { UnreadText } from '../unread-text'
import { quizDataOf } from './quiz-data'
import { QuizView } from './quiz-view'

/** Of an answer that broke off, the questions that had arrived: somebody may be in the middle of them. */
const parseQuiz = (text: string): unknown => parseArrived(text, parseJsonLenient)

export default function QuizArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive = false, taskId, artifactId } = props
  const isUnified = useUnifiedBlocks()
  const quiz = useMemo(() => {
    const sources = { serverData, data, raw, isStreamActive }
    return quizDataOf(resolveStreamingArtifactData(sources, parseQuiz), isUnified)
  }, [serverData, data, raw, isStreamActive, isUnified])

  if (quiz) return <QuizView {...props} quizData={quiz} taskId={artifactStateKey(taskId, artifactId)} />
  if (isStreamActive) return <OrvekMiniLoader />
  return <UnreadText canvasType="quiz" {...{ raw, data, serverData }} />
}
