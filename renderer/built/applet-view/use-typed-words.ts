import type { PageConnection } from '@quendal/data/page/connect-page'
import { wordsBefore } from '@quendal/kit/words-before'
import { useEffect } from 'react'
import { type TypedWord, typedWords } from '../applets/pages/in-page/typed-words'
import { noteWordsTypedAgain, savedValues } from '../applets/trust/words-typed-again'
import type { AppletChannels } from './channels'
import { typedWordsOf } from './keepers'

/**
 * What was typed at this place is typed again when the page's process has died, and when the person comes back to the
 * organization that they typed it in.
 */
export function useTypedWords(
  { userId, organization }: Pick<PageConnection, 'userId' | 'organization'>,
  place: string,
  renderers: AppletChannels | null,
): void {
  useEffect(() => {
    // Until another organization has its own renderers, the fields of the former one are still there.
    if (!renderers) return
    const keeper = typedWordsOf(userId, organization)
    let latest: readonly TypedWord[] = []
    // Typed again, they would be saved a second time.
    const saved = new Set<string>()
    const nameOf = ({ field, nth, text }: TypedWord) => JSON.stringify([field, nth, text])
    function keep(words: readonly TypedWord[]): void {
      latest = words
      keeper.write(
        place,
        words.filter((word) => !saved.has(nameOf(word))),
      )
    }
    const stopHearing = savedValues.subscribe((values) => {
      const texts = values.map(String)
      for (const word of latest) if (texts.includes(word.text)) saved.add(nameOf(word))
      keep(latest)
    })
    const typed = typedWords(document, keep, wordsBefore)
    const words = keeper.read(place)
    if (words.length > 0) noteWordsTypedAgain()
    typed.bringBack(words)
    return () => {
      stopHearing()
      typed.end()
      // The person has gone on, and has left it.
      keeper.write(place, [])
    }
  }, [userId, organization, place, renderers])
}
