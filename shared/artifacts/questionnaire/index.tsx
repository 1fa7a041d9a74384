import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { parseJson } from '@quendal/kit/parse-json'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { type ArtifactProps, resolveArtifactData } from '@quendal/rich-content/artifacts/data'
import { useBlockEdit } from '@quendal/rich-content/artifacts/fields/block-edit'
import { useBlockControlsFor } from '@quendal/rich-content/artifacts/fields/use-block-controls-for'
import { useMemo } from 'react'
import { UnreadText } from '../unread-text'
import { QuestionnaireForm } from './questionnaire-form'
import { questionsOf } from './questions'
import { normalizeQuestionnaire, readQuestionnaire } from './sections'
import { useAnswers } from './use-answers'

/** The first half of a JSON text is no markdown, although it would be read as such. */
const isBrokenOff = (text: string): boolean => text.trimStart().startsWith('{') && parseJson(text) === undefined

/** Questions that a person answers in a form. It can be filled in while its answer arrives. */
export default function QuestionnaireArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive = false, conversationId, messageId, blockIndex } = props
  const controls = useBlockControlsFor('questionnaire', stringOrEmpty(raw), useBlockEdit())
  const sections = useMemo(() => {
    const parse = (text: string) => (isStreamActive && isBrokenOff(text) ? undefined : normalizeQuestionnaire(text))
    return readQuestionnaire(resolveArtifactData({ serverData, data, raw }, parse))
  }, [serverData, data, raw, isStreamActive])
  const questions = useMemo(() => (sections ? questionsOf(sections) : []), [sections])
  const answers = useAnswers({ conversationId, messageId, blockIndex })

  if (!sections && !isStreamActive) return <UnreadText canvasType="questionnaire" {...{ raw, data, serverData }} />
  if (!sections || !answers.ready) return <OrvekMiniLoader />
  return <QuestionnaireForm {...{ sections, questions, answers, controls }} />
}
