import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useEffect, useRef, useState } from 'react'

interface Pending {
  readonly text: string
  /** From the draw in which the typing began, so that it knows what the field showed then. */
  commit(text: string): void
}

/** A text area gives each line break as `\n`, whatever it was in the text that it shows. */
const withBreaksOf = (original: string, text: string) => text.replaceAll('\n', /\r\n?|\n/.exec(original)?.[0] ?? '\n')

/** What is typed into a field until it is committed, which also happens when the field goes. */
export function usePendingText(value: string, commit: (text: string) => void) {
  const shown = value.replace(/\r\n?/g, '\n')
  const [pending, setPending] = useState<Pending>()
  const latest = useRef<Pending>(undefined)
  /** Committed already, though not drawn yet. */
  const sent = useRef<string>(undefined)

  function put(next: Pending | undefined): void {
    latest.current = next
    setPending(next)
  }
  function type(text: string): void {
    const isAsShown = text === shown && sent.current === undefined
    const commitTyped = latest.current?.commit ?? ((typed) => commit(withBreaksOf(value, typed)))
    put(isAsShown ? undefined : { text, commit: commitTyped })
  }
  function send(): void {
    const typed = latest.current
    if (!typed || typed.text === sent.current) return
    sent.current = typed.text
    typed.commit(typed.text)
  }
  function drop(): void {
    sent.current = undefined
    put(undefined)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a newly drawn value can catch up with what was typed.
  useEffect(() => {
    if (latest.current?.text === shown) drop()
  }, [shown])

  const sendLast = useLatestRef(send)
  // A layout effect would also be cleaned up while a part around waits for its code, and before the block's newest text is
  // known.
  useEffect(() => () => sendLast.current(), [sendLast])

  return { text: pending?.text ?? shown, isTyped: pending !== undefined, type, send, drop }
}
