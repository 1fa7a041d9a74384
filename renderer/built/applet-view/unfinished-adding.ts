// A page can end while it adds a row, as when its process dies. Its form is there again as it was, and whoever sends it once
// more would not know that this may add the row twice.
import { LOOK_FIRST } from '@quendal/data/wire/lost-write'
import { toast } from '@quendal/kit/notify'
import { pageStorage } from '@quendal/kit/page-storage'
import { keptNameOf } from './keepers'
import { copyForWindow } from './window-copies'

/** How many rows this page is adding. */
let underWay = 0

/** To be called with each adding of a row. It is noted in this window until it is known what has come of it. */
export const notingAdding =
  (userId: string, storage = pageStorage('sessionStorage')) =>
  async <Answer>(add: () => Promise<Answer>): Promise<Answer> => {
    const name = keptNameOf(userId, 'adding')
    underWay += 1
    try {
      storage?.setItem(name, 'true')
      copyForWindow(name)
    } catch {
      // The storage is full. Then nobody is told after a crash.
    }
    try {
      return await add()
    } finally {
      underWay -= 1
      if (underWay === 0) {
        storage?.removeItem(name)
        copyForWindow(name)
      }
    }
  }

/** Tells the person, once, of a row that the page before this one was adding when it ended. */
export function tellOfUnfinishedAdding(userId: string, storage = pageStorage('sessionStorage')): void {
  const name = keptNameOf(userId, 'adding')
  if (underWay > 0 || !storage?.getItem(name)) return
  storage.removeItem(name)
  copyForWindow(name)
  toast.warning('Perhaps added already', {
    description: `The page ended while it was still adding something. ${LOOK_FIRST}`,
    // Several windows may have come back at once, and this one may lie behind the others.
    duration: Number.POSITIVE_INFINITY,
  })
}
