/*
 * Reads a math problem out of an artifact's data and chooses how to draw it. The resolved value
 * goes through `mathProblemIn` and then `shownMathProblem`. Without a problem, a running stream
 * shows a loader and a finished one shows the unread text. The canvas gets the bare view, other
 * modes the block with its header and menu.
 */
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { type ArtifactProps, resolveStreamingArtifactData } from '@quendal/rich-content/artifacts/data'
import { useBlockEdit } from '@quendal/rich-content/artifacts/fields/block-edit'
import { useBlockControlsFor } from '@quendal/rich-content/artifacts/fields/use-block-controls-for'
import { useMathLessonsHref } from '@quendal/rich-content/blocks/app-bindings/learning'
import { useMemo } from 'react'
import { parseArrivedJson } from '../arrived-value'
import { UnreadText } from '../unread-text'
import { MathProblemBlock } from './math-problem-block'
import { mathProblemIn, shownMathProblem } from './math-problem-data'
import { MathProblemView } from './math-problem-view'

/** A problem with its solution, which a person walks through step by step. */
export default function MathProblemArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive = false, mode, artifactId } = props
  const controls = useBlockControlsFor('math_problem', stringOrEmpty(raw), useBlockEdit())
  const lessonsHref = useMathLessonsHref()
  // Memoised for more than speed: the block compares records by identity, so a new object on each
  // render would make it drop a problem that the person has imported.
  const record = useMemo(
    () => mathProblemIn(resolveStreamingArtifactData({ serverData, data, raw, isStreamActive }, parseArrivedJson)),
    [serverData, data, raw, isStreamActive],
  )
  const shown = useMemo(() => record && shownMathProblem(record), [record])
  if (!record || !shown) {
    return isStreamActive ? (
      <OrvekMiniLoader />
    ) : (
      <UnreadText canvasType="math_problem" {...{ raw, data, serverData }} />
    )
  }
  if (mode === 'canvas') return <MathProblemView problem={shown} lessonsHref={lessonsHref || undefined} />
  // Gets the record as written and not `shown`, because the block exports and prints that record
  // and mends it for itself.
  return <MathProblemBlock {...{ record, artifactId, controls }} />
}
