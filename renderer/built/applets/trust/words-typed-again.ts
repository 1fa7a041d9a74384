// What was typed before a reload is typed again, as if the person did so now. An applet that saves whatever is typed would
// save it a second time, over what others have written since.
import { wasPageUsedSince } from '@quendal/kit/presses/page-use'

let typedAt: number | undefined

/** To be called before they are typed. */
export const noteWordsTypedAgain = (): void => {
  typedAt = performance.now()
}

/** Whether what the page's applets save now may come of that, as nobody has used the page since. */
export const mayComeOfWordsTypedAgain = (): boolean => typedAt !== undefined && !wasPageUsedSince(typedAt)
