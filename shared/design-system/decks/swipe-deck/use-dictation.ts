/*
 * Lets a card be dictated: what `speak.listen` hears is joined onto the words held for that card
 * id. The controller in `running` both bars a second start and gives `stop` and unmounting
 * something to abort, and text that arrives after an abort is dropped.
 */
import { useEffect, useRef, useState } from 'react'
import type { DeckRun } from './run/use-deck-run'

/** Adds what the person says to the words of the card, one listening at a time. */
export function useDictation({ props, state, labels, setWords }: DeckRun) {
  const { speak } = props
  const [listening, setListening] = useState(false)
  const running = useRef<AbortController>(undefined)
  const words = useRef(state.words)
  useEffect(() => {
    words.current = state.words
  })
  useEffect(() => () => running.current?.abort(), [])

  async function listen(id: string): Promise<void> {
    if (!speak || running.current) return
    const listening = new AbortController()
    running.current = listening
    setListening(true)
    try {
      const heard = (await speak.listen(id, listening.signal))?.text?.trim()
      if (heard && !listening.signal.aborted) {
        // The words are read after the wait, so typing done meanwhile is kept: "red" typed and
        // "blue" heard give "red blue".
        setWords(id, [words.current[id]?.trim(), heard].filter(Boolean).join(' '))
      }
    } catch (error) {
      console.warn('[AnswerDeck] the dictation ended without words', error)
    } finally {
      running.current = undefined
      setListening(false)
    }
  }

  return speak && { listen, stop: () => running.current?.abort(), listening, label: speak.label ?? labels.speak }
}
