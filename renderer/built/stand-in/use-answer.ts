import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { useEffect, useState } from 'react'

export type Answer<Value> =
  | { readonly at: 'waiting' }
  | { readonly at: 'answered'; readonly value: Value }
  | { readonly at: 'failed'; readonly sentence: string }

/** Asks at mount and whenever `ask` changes; with none it waits. An answer to an earlier ask is dropped. */
export function useAnswer<Value>(ask: (() => Promise<Value>) | null): Answer<Value> {
  const [last, setLast] = useState<{ readonly ask: unknown; readonly answer: Answer<Value> }>()
  useEffect(() => {
    let wanted = true
    const settle = (answer: Answer<Value>) => wanted && setLast({ ask, answer })
    ask?.().then(
      (value) => settle({ at: 'answered', value }),
      (failure) => {
        console.error('[built] an ask failed', failure)
        settle({ at: 'failed', sentence: peopleErrorSentence(failure) })
      },
    )
    return () => {
      wanted = false
    }
  }, [ask])
  return last && last.ask === ask ? last.answer : { at: 'waiting' }
}
