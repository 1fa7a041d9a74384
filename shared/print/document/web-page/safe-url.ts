import { schemeOf } from '@quendal/rich-content/address-rules'

const SCHEMES = ['http', 'https', 'mailto', 'tel']
const PICTURE = /^data:image\/(?:png|jpe?g|gif|webp);/i

/** The place of a page that was saved on a disk, where an address without a scheme means a file. */
const ON_DISK = 'file:///saved/page.html'

/**
 * `//host/x.png` means the web in a page from there. In a page on a disk it means a file of another computer, which some
 * systems ask for with the person's sign-in. Nothing for other ways to write such a file.
 */
function withoutShares(address: string): string | undefined {
  const place = URL.parse(address, ON_DISK)
  const isShare = place?.protocol === 'file:' && (place.host !== '' || place.pathname.startsWith('//'))
  if (!isShare) return address
  return /^\/\/[^\\/]/.test(address) ? `https:${address}` : undefined
}

/** The address, unless following it could do more than open a page or show a picture. */
export function safeUrl(written: string): string | undefined {
  const address = written.trim()
  // Read as the browser reads it, which passes over line breaks and tabs in a scheme.
  const scheme = schemeOf(address)
  const isSafe = scheme === undefined || SCHEMES.includes(scheme) || PICTURE.test(address)
  return isSafe && address !== '' ? withoutShares(address) : undefined
}
