import { lockedWindows } from '@quendal/agents-ui/kept-words/open-windows'
import { globalSlot } from '@quendal/kit/global-slot'

/** The id of this window, which counts as open until the page is gone. So other windows leave its messages and runs alone. */
export const thisWindow = () =>
  globalSlot('quendal.applets.words-window', () => {
    const id = crypto.randomUUID()
    lockedWindows.enter(id, id, { words() {}, chat() {} }, new AbortController().signal)
    return id
  })
