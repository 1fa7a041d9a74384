import { useEffect } from 'react'
import { typedWords } from '../applets/pages/in-page/typed-words'
import { typedWordsOf } from './keepers'

/** When the page's process has died, what was typed at this place is typed again. */
export function useTypedWords(userId: string, place: string): void {
  useEffect(() => {
    const keeper = typedWordsOf(userId)
    const typed = typedWords(document, (words) => keeper.write(place, words))
    typed.bringBack(keeper.read(place))
    return () => {
      typed.end()
      // The person has gone on, and has left it.
      keeper.write(place, [])
    }
  }, [userId, place])
}
