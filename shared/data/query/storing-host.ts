// Alone in its file, so that a host can offer itself before the page needs any query.
import { globalSlot } from '@quendal/kit/global-slot'

/** A host that stores what its page reads, and shows that when there is no network. */
interface StoringHost {
  /** Whether the page may show what was stored, as it does without a network. */
  mayShowOld(): boolean
}

const slot = globalSlot('quendal.data.storing-host', (): { host?: StoringHost } => ({}))

export function setStoringHost(host: StoringHost | undefined): void {
  slot.host = host
}

export const storingHost = () => slot.host
