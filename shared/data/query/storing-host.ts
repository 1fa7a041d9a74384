// Alone in its file, so that a host can offer itself before the page needs any query.
import { globalSlot } from '@quendal/kit/global-slot'

/**
 * Reads for the host alone what it has not stored yet: nothing moves on the screen. True when it has everything then. While
 * `isOnline` says no, a read may have got what was stored.
 */
export type ReadForHost = (isOnline: () => boolean) => Promise<boolean>

/** A host that stores what its page reads, and shows that when there is no network. */
export interface StoringHost {
  /** The lists of a source show changes that were not read with them, so what is stored lacks these. */
  listsEdited(sourceKey: string, readAgain: ReadForHost, whose: 'own' | 'elsewhere'): void
  /** Whether the page may show what was stored, as it does without a network. */
  mayShowOld(): boolean
}

const slot = globalSlot('quendal.data.storing-host', (): { host?: StoringHost } => ({}))

export function setStoringHost(host: StoringHost | undefined): void {
  slot.host = host
}

export const storingHost = () => slot.host
