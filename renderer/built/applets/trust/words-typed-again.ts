// What was typed before a page ended is typed again, as if the person did so now. An applet that saves whatever is typed would
// save it a second time, over what others have written since.
import { createListeners } from '@quendal/kit/listeners'
import { wasPageUsedSince } from '@quendal/kit/presses/page-use'

const NEVER = Number.NEGATIVE_INFINITY

let typedAt = NEVER

/** To be called before they are typed. */
export const noteWordsTypedAgain = (): void => {
  typedAt = performance.now()
}

/** The press that led to where they are typed again means nothing that comes of them. */
export const wordsTypedAgainAt = (): number => typedAt

/** Whether what the page's applets save now may come of that, as nobody has used the page since. */
export const mayComeOfWordsTypedAgain = (): boolean => typedAt !== NEVER && !wasPageUsedSince(typedAt, typedAt)

/** Tells of each row that applets have saved what they have written into it. */
export const savedValues = createListeners<[values: readonly unknown[]]>('applets: typed words could not be let go')
