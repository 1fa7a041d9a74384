/*
 * Keeps a person's answers to a questionnaire, both those being given and those last submitted, in
 * one stored record. readKept turns that record into state for the form, and remarkOf turns the
 * same record into what goes along with the next message. Answering and submitting each write
 * their own fields of it. Whether a submission counts as taken depends on who keeps the state: a
 * hook in the block state slot, or else the remark callback.
 */
import { isRecord, jsonOf, textFieldOf } from '@quendal/kit/unknown-value'
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { isArtifactUuid } from '@quendal/rich-content/artifacts/data'
import {
  artifactBlockChipsSlot,
  artifactBlockStateSlot,
} from '@quendal/rich-content/blocks/claims/artifact-block-state'
import { useMemo, useState } from 'react'
import { useKeptState } from '../kept-state'
import { type AnsweredQuestion, type answerSummary, answersWithStarts, type QuestionnaireAnswers } from './answers'
import type { QuestionnaireQuestion } from './questions'

type Entries = Readonly<Record<string, unknown>>

interface KeptAnswers {
  readonly given: QuestionnaireAnswers
  /** As they were last submitted; nothing before. */
  readonly submitted: readonly AnsweredQuestion[] | undefined
}

/**
 * An empty or malformed list counts as never submitted, so that submitted is either undefined or
 * has at least one entry.
 */
function readKept({ formState, submittedAnswers }: Entries): KeptAnswers {
  const submitted = Array.isArray(submittedAnswers) ? submittedAnswers.filter(isRecord) : []
  return {
    given: isRecord(formState) ? formState : {},
    submitted:
      submitted.length > 0
        ? submitted.map((entry) => ({ question: textFieldOf(entry, 'question'), answer: textFieldOf(entry, 'answer') }))
        : undefined,
  }
}

type Place = Pick<ArtifactProps, 'conversationId' | 'messageId' | 'blockIndex'>

/** What the application around adds to the person's next message. */
function remarkOf(stored: Entries, { conversationId, messageId, blockIndex }: Place) {
  // Without a conversation, a message or a submission there is nothing to say. A message id that
  // is no artifact UUID still lets the remark through, but its target then names no message.
  const { submitted } = readKept(stored)
  if (!conversationId || !messageId || !submitted) return null
  return {
    kind: 'answers',
    target: { conversationId, messageId: isArtifactUuid(messageId) ? messageId : null, blockIndex: blockIndex ?? null },
    title: textFieldOf(stored, 'submittedTitle') || null,
    answers: submitted,
  }
}

/** A person's answers. They are there again after a reload and in other windows, and can be submitted to the agent. */
export function useAnswers({ conversationId, messageId, blockIndex }: Place) {
  /** The submitted answers that the application around has taken over since they were stored. */
  const [taken, setTaken] = useState<string>()
  // Memoized so that useKeptState gets the same object until the place changes.
  const options = useMemo(
    () => ({
      remark(stored: Entries) {
        const remark = remarkOf(stored, { conversationId, messageId, blockIndex })
        // Kept as JSON because readKept builds new arrays each time, so comparing the lists
        // themselves would never match. Once other answers are submitted, isTaken is false until
        // this has run for them.
        setTaken(jsonOf(remark?.answers))
        return remark
      },
    }),
    [conversationId, messageId, blockIndex],
  )
  const { ready, state, change, saveError } = useKeptState(readKept, options)
  const { given, submitted } = state
  const hasOwnKeeper = artifactBlockStateSlot().hook !== null
  return {
    ready,
    given,
    submitted,
    saveError,
    /** The submitted answers will reach the agent. */
    isTaken: submitted !== undefined && (hasOwnKeeper ? saveError === null : taken === jsonOf(submitted)),
    canSubmit: Boolean(conversationId && messageId) && (hasOwnKeeper || artifactBlockChipsSlot().sink !== null),
    // Builds on the answers at the time of the change, not on those last rendered. The new answer
    // comes last so that it wins over a start value under the same key.
    answer: (shown: readonly QuestionnaireQuestion[], key: string, answer: unknown) =>
      change((now) => ({ formState: { ...answersWithStarts(shown, now.given), [key]: answer } })),
    submit: (submittedAnswers: ReturnType<typeof answerSummary>, title: string) =>
      change(() => ({ submittedAnswers, submittedTitle: title || null })),
  }
}

export type Answers = ReturnType<typeof useAnswers>
