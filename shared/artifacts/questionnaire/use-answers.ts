import { isRecord, jsonOf, textFieldOf } from '@quendal/kit/unknown-value'
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { isArtifactUuid } from '@quendal/rich-content/artifacts/data'
import {
  artifactBlockChipsSlot,
  artifactBlockStateSlot,
} from '@quendal/rich-content/blocks/claims/artifact-block-state'
import { useEffect, useMemo, useState } from 'react'
import { useKeptState } from '../kept-state'
import { type AnsweredQuestion, answerSummary, answersWithStarts, type QuestionnaireAnswers } from './answers'
import type { QuestionnaireQuestion } from './questions'

type Entries = Readonly<Record<string, unknown>>

interface KeptAnswers {
  readonly stored: Entries
  readonly given: QuestionnaireAnswers
  /** As they were last submitted; nothing before. */
  readonly submitted: readonly AnsweredQuestion[] | undefined
}

function readKept(stored: Entries): KeptAnswers {
  const { formState, submittedAnswers } = stored
  const submitted = Array.isArray(submittedAnswers) ? submittedAnswers.filter(isRecord) : []
  return {
    stored,
    given: isRecord(formState) ? formState : {},
    submitted:
      submitted.length > 0
        ? submitted.map((entry) => ({ question: textFieldOf(entry, 'question'), answer: textFieldOf(entry, 'answer') }))
        : undefined,
  }
}

type Place = Pick<ArtifactProps, 'conversationId' | 'messageId' | 'blockIndex'>

/** What the application around adds to the person's next message. */
function remarkOf(
  stored: Entries,
  { conversationId, messageId, blockIndex }: Place,
  questions: readonly QuestionnaireQuestion[],
) {
  const { given, submitted } = readKept(stored)
  if (!conversationId || !messageId || !submitted) return null
  const answered = new Set(
    answerSummary(questions, answersWithStarts(questions, given)).map(({ question }) => question),
  )
  return {
    kind: 'answers',
    target: { conversationId, messageId: isArtifactUuid(messageId) ? messageId : null, blockIndex: blockIndex ?? null },
    questions: questions.map(({ key }) => key),
    title: textFieldOf(stored, 'submittedTitle') || null,
    answers: submitted,
    // An empty form has no button by which somebody could submit that they have deleted everything.
    standing: submitted.filter(({ question }) => answered.has(question)),
  }
}

/** A person's answers. They are there again after a reload and in other windows, and can be submitted to the agent. */
export function useAnswers(
  { conversationId, messageId, blockIndex }: Place,
  questions: readonly QuestionnaireQuestion[],
) {
  /** The submitted answers that the application around has taken over since they were stored. */
  const [taken, setTaken] = useState<string>()
  const options = useMemo(
    () => ({
      remark(stored: Entries) {
        const remark = remarkOf(stored, { conversationId, messageId, blockIndex }, questions)
        setTaken(jsonOf(remark?.answers))
        return remark
      },
    }),
    [conversationId, messageId, blockIndex, questions],
  )
  const { ready, state, change, saveError } = useKeptState(readKept, options)
  const { stored, given, submitted } = state
  const hasOwnKeeper = artifactBlockStateSlot().hook !== null
  const isTakenOver = submitted !== undefined && taken === jsonOf(submitted)
  // What somebody deletes now must not go out with their next message, though the network may keep it from being stored.
  useEffect(() => {
    if (isTakenOver) artifactBlockChipsSlot().sink?.({ row: { state: stored }, block: {}, options })
  }, [isTakenOver, stored, options])
  return {
    ready,
    given,
    submitted,
    saveError,
    /** The submitted answers will reach the agent. */
    isTaken: hasOwnKeeper ? submitted !== undefined && saveError === null : isTakenOver,
    canSubmit: Boolean(conversationId && messageId) && (hasOwnKeeper || artifactBlockChipsSlot().sink !== null),
    answer: (shown: readonly QuestionnaireQuestion[], key: string, answer: unknown) =>
      change((now) => ({ formState: { ...answersWithStarts(shown, now.given), [key]: answer } })),
    submit: (submittedAnswers: ReturnType<typeof answerSummary>, title: string) =>
      change(() => ({ submittedAnswers, submittedTitle: title || null })),
  }
}

export type Answers = ReturnType<typeof useAnswers>
