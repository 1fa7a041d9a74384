import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useEffect, useMemo, useSyncExternalStore } from 'react'
import { useFrame } from '../frame/context'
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
  const words = useKeptWords(`job ${alias}`, shown.ref?.conversationId ?? '')
  return useMemo(() => {
    const { send, stop, reset, resume, showEarlier, findSent } = conversation
    const messages = shown.turns.flatMap(({ userInput, run }) => [
      { role: 'user' as const, text: userInput, ref: null },
      { role: 'assistant' as const, text: run.text, ref: run.ref },
    ])
    const status = conversationStatus(shown)
    return { ...shown, messages, status, send, stop, reset, resume, showEarlier, findSent, words }
  }, [conversation, shown, words])
}

export type Conversation = ReturnType<typeof useJobConversation>
