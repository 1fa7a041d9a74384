// `cmdk` tells rows apart by their text, so two records of one name would light up together, and Enter take the
// first. The first row with a text keeps it as its value; each twin gets the text and a mark of its own.
import { sharedContext } from '@quendal/kit/shared-context'
import { type RefObject, useContext, useId, useLayoutEffect, useState } from 'react'

/** An invisible separator, which no search and no name holds. */
const MARK = '\u2063'

/** The text that is searched, and that callers get. */
export const textOfValue = (value: string): string => value.split(MARK)[0] ?? value

/** The texts that a row of this menu has as its value. */
export const TakenTextsContext = sharedContext<Set<string> | null>('@quendal/design-system/command-texts', null)

/** The row's value for `cmdk`. Without a given text, the row's text is what it draws. */
export function useRowValue(row: RefObject<Element | null>, givenText: string | undefined): string | undefined {
  const taken = useContext(TakenTextsContext)
  const id = useId()
  const [drawnText, setDrawnText] = useState<string>()
  const [isTwin, setIsTwin] = useState(false)
  const text = givenText?.trim() ?? drawnText

  useLayoutEffect(() => {
    if (givenText === undefined && row.current) setDrawnText(row.current.textContent.trim())
  })

  useLayoutEffect(() => {
    if (!taken || text === undefined) return
    // The empty text means "nothing is selected" to `cmdk`.
    const free = text !== '' && !taken.has(text)
    setIsTwin(!free)
    if (!free) return
    taken.add(text)
    return () => void taken.delete(text)
  }, [taken, text])

  return isTwin ? `${text}${MARK}${id}` : text
}
