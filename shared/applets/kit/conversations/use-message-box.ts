import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useEffect, useRef, useState } from 'react'
import { returnLostMessages } from '../writing-box/words'
import { isAnswering } from './job-conversation'
import type { Conversation } from './use-job-conversation'

type Variables = Readonly<Record<string, unknown>>

/** The box in which the next message is written. What was not sent, or did not arrive, is in it again after a reload. */
export function useMessageBox(conversation: Pick<Conversation, 'words' | 'status' | 'send' | 'ref' | 'findSent'>) {
  const { words, status, send } = conversation
  const latest = useLatestRef(conversation)
  const [text, setText] = useState('')
  const latestText = useLatestRef(text)
  const before = useRef(words)
  useEffect(() => {
    const left = before.current
    before.current = words
    let isLeft = false
    async function fill(): Promise<void> {
      if (!words) return
      const { ref, findSent } = latest.current
      // Only the message that begins a conversation can be found again.
      await returnLostMessages(words, async (id) => ref === null && (await findSent(id)) !== undefined)
      if (!isLeft) setText((now) => now || words.field.text)
    }
    if (left && words && left !== words && latestText.current) {
      // The text was written while the conversation had no name. It moves to the place of the conversation.
      left.write('')
      words.write(latestText.current)
    } else void fill()
    return () => {
      isLeft = true
    }
  }, [words, latest, latestText])

  function write(next: string): void {
    words?.write(next)
    setText(next)
  }

  /** An answer that is on its way has to come first. */
  async function submit(variables?: Variables): Promise<void> {
    const message = text.trim()
    if (!message || isAnswering(status)) return
    setText('')
    // The text may have been typed before it was known whose it is, and so isn't stored yet.
    if (words && words.field.text.trim() !== message) words.write(text)
    const kept = words?.send()
    await send(message, variables, () => kept && words?.arrived(kept.id), kept?.id)
  }
  return { text, write, submit }
}
