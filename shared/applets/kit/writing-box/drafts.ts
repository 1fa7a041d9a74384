import type { KeptWords } from '@quendal/agents-ui/kept-words/kept-words'
import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import { globalSlot } from '@quendal/kit/global-slot'
import { jsonOf } from '@quendal/kit/unknown-value'

interface Written {
  readonly words: KeptWords
  /** The box is still there. */
  readonly isShown: boolean
}

/** The boxes in which people have written since the page was loaded, by their names. */
const writtenBoxes = () =>
  globalSlot('quendal.applets.written-boxes', () => {
    const boxes = new Map<string, Written>()
    forgetOnPersonChange(boxes, (ofOthers) => ofOthers.clear())
    return boxes
  })

export function noteWritten(words: KeptWords, isShown = true): void {
  writtenBoxes().set(words.name, { words, isShown })
}

export const isInAnotherBox = ({ name }: KeptWords): boolean => writtenBoxes().get(name)?.isShown === true

/**
 * What an applet saves or sends is no draft any more, unless that is refused. The box of the next record would else begin with
 * it, and whoever saves that record would write it there too.
 */
export async function whileSaving<Result extends { readonly ok: boolean }>(
  values: unknown,
  save: () => Promise<Result>,
): Promise<Result> {
  const boxes = [...writtenBoxes().values()]
  const given = (boxes.length > 0 && jsonOf(values)) || ''
  const leaving = boxes.flatMap(({ words }) => {
    const { text } = words.field
    const isGiven = [text, text.trim()].some((one) => given.includes(JSON.stringify(one)))
    const message = isGiven ? words.send() : undefined
    return message ? { words, id: message.id } : []
  })
  let isSaved = false
  try {
    const result = await save()
    isSaved = result.ok
    return result
  } finally {
    for (const { words, id } of leaving) {
      // What was written on meanwhile holds it too.
      if (isSaved || words.field.text) words.arrived(id)
      else words.giveBack(id)
    }
  }
}
