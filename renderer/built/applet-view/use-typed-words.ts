import { PAGE_CHOSEN_EVENT } from '@quendal/applets/kit/pages/page-chosen-event'
import type { PageConnection } from '@quendal/data/page/connect-page'
import { wordsBefore } from '@quendal/kit/words-before'
import { useEffect, useState } from 'react'
import { type TypedWord, typedWords } from '../applets/pages/in-page/typed-words'
import { noteWordsTypedAgain, savedValues } from '../applets/trust/words-typed-again'
import type { AppletChannels } from './channels'
import { typedWordsOf } from './keepers'

/**
 * What was typed at this place is typed again when the page's process has died, and when the person comes back to the
 * organization that they typed it in. Whoever has looked at another page of the applet finds a new form, as the last one may have been
 * meant for somebody else, and their longer texts to be copied.
 */
export function useTypedWords(
  { userId, organization }: Pick<PageConnection, 'userId' | 'organization'>,
  place: string,
  renderers: AppletChannels | null,
): void {
  /** What went when the person looked at another page. It has no field any more, and is shown unless the page has it by itself. */
  const [left] = useState(() => new Map<string, readonly TypedWord[]>())
  useEffect(() => {
    // Until another organization has its own renderers, the fields of the former one are still there.
    if (!renderers) return
    const keeper = typedWordsOf(userId, organization)
    const visit = JSON.stringify([userId, organization.current(), place])
    let latest: readonly TypedWord[] = []
    // Typed again, they would be saved a second time.
    const saved = new Set<string>()
    const nameOf = ({ field, nth, text }: TypedWord) => JSON.stringify([field, nth, text])
    const unsaved = () => latest.filter((word) => !saved.has(nameOf(word)))
    function keep(words: readonly TypedWord[]): void {
      latest = words
      keeper.write(place, unsaved())
    }
    const stopHearing = savedValues.subscribe((values) => {
      const texts = values.map(String)
      for (const word of latest) if (texts.includes(word.text)) saved.add(nameOf(word))
      keep(latest)
      left.delete(visit)
    })
    const noteLeft = () => {
      left.set(
        visit,
        unsaved().map((word) => ({ ...word, of: -1 })),
      )
    }
    document.addEventListener(PAGE_CHOSEN_EVENT, noteLeft)
    const typed = typedWords(document, keep, wordsBefore)
    const words = keeper.read(place)
    if (words.length > 0) noteWordsTypedAgain()
    typed.bringBack([...words, ...(left.get(visit) ?? [])])
    left.delete(visit)
    return () => {
      stopHearing()
      typed.end()
      document.removeEventListener(PAGE_CHOSEN_EVENT, noteLeft)
      // The person has gone on, and has left it.
      keeper.write(place, [])
    }
  }, [userId, organization, place, renderers, left])
}
