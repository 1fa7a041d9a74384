// Alone in its file, so that a host can offer itself before the page needs any query.
import { globalSlot } from '@quendal/kit/global-slot'

/** A host that stores what its page reads, and shows that when there is no network. */
export interface StoringHost {
  /**
   * The lists of a source show changes that were not read with them, so what is stored lacks these. `readAgain` reads what
   * is missing there, for the host alone: nothing moves on the screen.
   */
  listsEdited(sourceKey: string, readAgain: () => Promise<void>, whose: 'own' | 'elsewhere'): void
}

const slot = globalSlot('quendal.data.storing-host', (): { host?: StoringHost } => ({}))

export function setStoringHost(host: StoringHost | undefined): void {
  slot.host = host
}

export const storingHost = () => slot.host
