import type { KeptMessage, KeptWords } from '@quendal/agents-ui/kept-words/kept-words'
import { lockedWindows } from '@quendal/agents-ui/kept-words/open-windows'
import { waitToAskAgain } from '../../jobs/wait-for-network'
import type { JobConversation } from './job-conversation'

/**
 * When a window was closed while it was sending messages, puts them back into the field, unless they have arrived. As long
 * as the service can't be asked, nobody knows, and sending them again might pay for them twice.
 */
export async function returnLostMessages(
  words: KeptWords,
  findSent: JobConversation['findSent'],
  gone: AbortSignal,
  onReturned: () => void,
): Promise<void> {
  const settle = async ({ id, window, requestIds }: KeptMessage): Promise<boolean> => {
    if (await lockedWindows.isOpen(window)) return true
    const found = await findSent(id, requestIds)
    if (!found.ok) return false
    if (found.data) words.arrived(id)
    else words.giveBack(id)
    if (!gone.aborted) onReturned()
    return true
  }
  for (let tries = 1; !gone.aborted; tries += 1) {
    const lost = words.messages.filter(({ place }) => place === 'underway')
    const settled = await Promise.all(lost.map(settle))
    if (settled.every(Boolean)) return
    // It ends early only when nobody waits any more.
    await waitToAskAgain(tries, gone).catch(() => {})
  }
}
