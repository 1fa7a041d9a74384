import type { PageConnection } from '@quendal/data/page/connect-page'
import { wordsBefore } from '@quendal/kit/words-before'
import { useEffect, useMemo } from 'react'
import { type TouchedFields, type TypedWord, typedWords } from '../applets/pages/in-page/typed-words'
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
  // Whoever has only looked at another page of the applet comes back to the same fields.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them brings other fields.
  const written = useMemo(
    () => ({
      touched: new Map() as TouchedFields,
      /** Typed again, they would be saved a second time. */
      saved: new Set<string>(),
    }),
    [userId, organization, renderers],
  )
  useEffect(() => {
    // Until another organization has its own renderers, the fields of the former one are still there.
    if (!renderers) return
    const keeper = typedWordsOf(userId, organization)
    let latest: readonly TypedWord[] = []
    const { touched, saved } = written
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
    const typed = typedWords(document, keep, wordsBefore, touched)
    const words = keeper.read(place)
    if (words.length > 0) noteWordsTypedAgain()
    typed.bringBack(words)
    return () => {
      stopHearing()
      typed.end()
      // The person has gone on, and has left it.
      keeper.write(place, [])
    }
  }, [userId, organization, place, renderers, written])
}
