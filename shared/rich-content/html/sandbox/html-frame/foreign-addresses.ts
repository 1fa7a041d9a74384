import { openWindow } from '@quendal/kit/outbound'
import { plainLetterAddress } from '@quendal/kit/outbound/plain-letter'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { isInUse } from './frame-use'
import { FRAME_BLOCKED, FRAME_OPEN_FOREIGN } from './messages'

/** The web address that a framed page asks to have opened; null for any other message. */
export function foreignFrameOpenUrl(message: unknown): string | null {
  if (!isPlainRecord(message) || message.type !== FRAME_OPEN_FOREIGN || typeof message.url !== 'string') return null
  const address = message.url.trim()
  if (!/^(?:https?:)?\/\//i.test(address)) return null
  return URL.parse(address.startsWith('//') ? `https:${address}` : address)?.href ?? null
}

/** Nothing that a policy would read as more than one site, such as a star. */
const ONE_SITE = /^https?:\/\/[a-z\d.-]+(?::\d+)?$/

/** The origin that a framed page wanted to reach in vain, by its own word. */
export function blockedSiteOf(message: unknown): string | undefined {
  if (!isPlainRecord(message) || message.type !== FRAME_BLOCKED || typeof message.site !== 'string') return undefined
  return ONE_SITE.test(message.site) ? message.site : undefined
}

/** A link to a mail address opens nothing inside a frame. */
export function mailAddressOf(message: unknown): string | null {
  if (!isPlainRecord(message) || message.type !== FRAME_OPEN_FOREIGN || typeof message.url !== 'string') return null
  return plainLetterAddress(message.url)
}

/** The address that the person wants opened, by the word of the page that they are using. */
export function wantedAddress(frame: HTMLIFrameElement, message: unknown): string | undefined {
  const address = foreignFrameOpenUrl(message) ?? mailAddressOf(message)
  return address !== null && isInUse(frame) ? address : undefined
}

export const openForeignAddress = (address: string): void => void openWindow(address, '_blank', 'noopener')
