import type { Field, KeptWords } from '@quendal/agents-ui/kept-words/kept-words'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { watchWords } from '../writing-box/words'
import { isAnswering } from './job-conversation'
import { returnLostMessages } from './lost-messages'
import type { Conversation } from './use-job-conversation'

type Variables = Readonly<Record<string, unknown>>

const EMPTY: Field = { text: '', ids: [] }

/** The kept text of the field, also when another window changes it. */
function useField(words: KeptWords | null | undefined) {
  const [field, setField] = useState(EMPTY)
  /** What the person sees. What has come since is no part of what they change. */
  const shown = useRef(field)
  useLayoutEffect(() => {
    shown.current = field
  }, [field])
  const look = useCallback(() => setField((before) => words?.field ?? before), [words])
  useEffect(() => (words ? watchWords(words, look) : undefined), [words, look])
  return { text: field.text, shown, look, setField }
}

/** The box in which the next message is written. What was not sent, or did not arrive, is in it again after a reload. */
export function useMessageBox(conversation: Pick<Conversation, 'words' | 'status' | 'send' | 'findSent'>) {
  const { words } = conversation
  const latest = useLatestRef(conversation)
  const { text, shown, look, setField } = useField(words)
  const before = useRef(words)
  /** Was sent before it was known where it is kept. */
  const waiting = useRef<{ readonly variables: Variables | undefined }>(undefined)

  function write(next: string): void {
    // Whoever writes on sees that it hasn't gone, and what it says by then was never sent.
    waiting.current = undefined
    shown.current = words?.write(next, shown.current) ?? { text: next, ids: [] }
    if (words) look()
    else setField(shown.current)
  }

  /** An answer that is on its way has to come first. */
  async function submit(variables?: Variables): Promise<void> {
    const { status, send } = latest.current
    if (isAnswering(status)) return
    if (words === undefined) {
      waiting.current = { variables }
      return
    }
    const kept = words ? words.send(shown.current) : { text: shown.current.text.trim() }
    if (!kept?.text) return
    if (words) look()
    else write('')
    const written = words &&
      'id' in kept && {
        id: kept.id,
        onSent: (requestId: string) => words.carriedBy(kept.id, requestId),
        onArrived: () => words.arrived(kept.id),
      }
    const sent = await send(kept.text, variables, written || undefined)
    if (sent.ok || sent.error.code !== 'not_confirmed') return
    // It was never on its way.
    if (written) words.giveBack(written.id)
    else write(kept.text)
    look()
  }

  const latestSubmit = useLatestRef(submit)
  useEffect(() => {
    const left = before.current
    before.current = words
    if (words === undefined) return
    if (words) {
      // What was typed while nobody knew whose it is comes behind what was kept.
      if (left === undefined && shown.current.text) shown.current = words.write(shown.current.text, EMPTY)
      look()
    }
    const { current: sent } = waiting
    waiting.current = undefined
    if (sent) void latestSubmit.current(sent.variables)
    if (!words) return
    const gone = new AbortController()
    void returnLostMessages(words, latest.current.findSent, gone.signal, look)
    return () => gone.abort()
  }, [words, shown, look, latest, latestSubmit])

  return { text, write, submit }
}
