import type { Refusal } from '@quendal/bridges/contract'
import { useEffect, useRef, useState } from 'react'

interface Attempt {
  readonly busy: boolean
  /** Why the last ask failed. */
  readonly error: Refusal
  setError(error: Refusal): void
  /** The change handler of a field in which typing clears the error. */
  clearingError(setText: (text: string) => void): (text: string) => void
  /** Does nothing while an ask is running. `onDone` runs when the ask was not refused. */
  run(ask: () => Promise<Refusal>, onDone?: () => void): Promise<void>
  /** Forgets the error, and drops the answer that is still to come. */
  abandon(): void
}

/** The desktop process answers in sentences. What is thrown may be anything, and is put into words. */
async function refusalOf(ask: () => Promise<Refusal>): Promise<Refusal> {
  try {
    return (await ask()) || null
  } catch (error) {
    console.error('[shell] an ask of the desktop process failed', error)
    // Loaded only now: most pages never need the tables of error sentences.
    const { peopleErrorSentence } = await import('@quendal/kit/error-sentences')
    return peopleErrorSentence(error)
  }
}

/** One ask at a time, with the sentence that it was refused with. An answer to a component that is gone is dropped. */
export function useAttempt(firstError: Refusal = null): Attempt {
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState(firstError)
  const running = useRef<Promise<Refusal> | null>(null)
  useEffect(
    () => () => {
      running.current = null
    },
    [],
  )

  function settle(refusal: Refusal): void {
    running.current = null
    setBusy(false)
    setError(refusal)
  }

  async function run(ask: () => Promise<Refusal>, onDone?: () => void): Promise<void> {
    if (running.current) return
    setBusy(true)
    setError(null)
    const answer = refusalOf(ask)
    running.current = answer
    const refusal = await answer
    if (running.current !== answer) return
    settle(refusal)
    if (refusal === null) onDone?.()
  }

  const clearingError = (setText: (text: string) => void) => (text: string) => {
    setText(text)
    setError(null)
  }

  return { busy, error, setError, clearingError, run, abandon: () => settle(null) }
}
