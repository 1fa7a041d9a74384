import { schemeOf } from '@quendal/rich-content/address-rules'

const SCHEMES = ['http', 'https', 'mailto', 'tel']
const PICTURE = /^data:image\/(?:png|jpe?g|gif|webp);/i

/** The address, unless following it could do more than open a page or show a picture. */
export function safeUrl(written: string): string | undefined {
  const address = written.trim()
  // Read as the browser reads it, which passes over line breaks and tabs in a scheme.
  const scheme = schemeOf(address)
  const isSafe = scheme === undefined || SCHEMES.includes(scheme) || PICTURE.test(address)
  return isSafe && address !== '' ? address : undefined
}
