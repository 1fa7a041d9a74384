import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useSyncExternalStore } from 'react'
import { NOT_CONFIRMED } from '../../jobs/run-follower'
import { useFrame } from '../frame/context'
import { useRecordPlace } from '../pages/record-place'
import { useKeptWords } from '../writing-box/words'
import { conversationStatus, JobConversation } from './job-conversation'

/** A conversation with one of the applet's AI jobs, by its alias. */
export function useJobConversation(alias: string) {
  const frame = useFrame()
  const latestFrame = useLatestRef(frame)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the runs belong to the frame's channel.
  const conversation = useMemo(
    () => new JobConversation(() => latestFrame.current, alias),
    [latestFrame, frame.runs, alias],
  )
  useEffect(() => conversation.join(), [conversation])
  const shown = useSyncExternalStore(conversation.store.subscribe, conversation.store.get)
  const place = useRecordPlace()
  const hasTurns = shown.turns.length > 0
  useEffect(() => {
    if (place && hasTurns) place.hasBegun = true
  }, [place, hasTurns])
  const writtenIn = shown.isAwaited && shown.opening ? shown.opening : shown.ref
  const words = useKeptWords(`job ${alias}`, writtenIn?.conversationId ?? '')
  const wordsBefore = useRef(words)
  // In a layout effect: the text must have been moved before the field reads it, which is often a new field by then.
  useLayoutEffect(() => {
    const left = wordsBefore.current
    wordsBefore.current = words
    if (left && words && left !== words && shown.takesField) left.moveField(words)
  }, [words, shown.takesField])
  const send = useCallback<JobConversation['send']>(
    async (...message) =>
      (await conversation.isOpened()) && (await conversation.isAgreed())
        ? conversation.send(...message)
        : NOT_CONFIRMED,
    [conversation],
  )
  return useMemo(() => {
    const { stop, reset, resume, reopen, showEarlier, findSent, noteFilling } = conversation
    const messages = shown.turns.flatMap(({ userInput, run }) => [
      { role: 'user' as const, text: userInput, ref: null },
      { role: 'assistant' as const, text: run.text, ref: run.ref },
    ])
    const status = conversationStatus(shown)
    const steps = { stop, reset, resume, reopen, showEarlier, findSent, noteFilling }
    return { ...shown, messages, status, send, ...steps, words }
  }, [conversation, send, shown, words])
}

export type Conversation = ReturnType<typeof useJobConversation>
