import { globalSlot } from '@quendal/kit/global-slot'
import { readHostCapability } from '../host/store'
import { foreignImageHost } from './platform-addresses'

/** The pictures of other sites that this page has shown: the person let them through, one by one or for good. */
const shownImages = () => globalSlot('quendal.rich-content.shown-images', () => new Set<string>())

const wholeAddress = (address: string) => URL.parse(address.trim(), location.href)?.href ?? address

export const noteShownImage = (address: string): void => void shownImages().add(wholeAddress(address))

/**
 * Whether a picture may load outside the screen: on paper, in files and in copies. Whoever wrote the text has also written
 * the address, which tells its site of the reader. So what waits to be shown on the screen isn't asked for here either.
 */
export function mayLoadImage(address: string): boolean {
  // Without a page there is no reader.
  if (typeof location === 'undefined') return true
  const host = foreignImageHost(address, readHostCapability('ownOrigins') ?? undefined)
  return host === undefined || shownImages().has(wholeAddress(address))
}
