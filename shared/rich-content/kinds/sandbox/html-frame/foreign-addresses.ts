import { openWindow } from '@quendal/kit/outbound'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { FRAME_OPEN_FOREIGN } from './messages'

/** The web address that a framed page asks to have opened; null for any other message. */
export function foreignFrameOpenUrl(message: unknown): string | null {
  if (!isPlainRecord(message) || message.type !== FRAME_OPEN_FOREIGN || typeof message.url !== 'string') return null
  const address = message.url.trim()
  if (!/^(?:https?:)?\/\//i.test(address)) return null
  return URL.parse(address.startsWith('//') ? `https:${address}` : address)?.href ?? null
}

/** Whether a person is using this very frame now. What a framed page says by itself must not look like their wish. */
export const isInUse = (frame: HTMLIFrameElement): boolean =>
  frame.ownerDocument.activeElement === frame && navigator.userActivation.isActive

/**
 * A link to a mail address opens nothing inside a frame. Some mail programs would attach a file of the person that such a
 * link names, so only the fields of a plain letter stay.
 */
export function mailAddressOf(message: unknown): string | null {
  if (!isPlainRecord(message) || message.type !== FRAME_OPEN_FOREIGN || typeof message.url !== 'string') return null
  const [, address, fields = ''] = /^(mailto:[^?#]*)\??([^#]*)/i.exec(message.url) ?? []
  if (address === undefined) return null
  const kept = fields.split('&').filter((field) => /^(?:to|cc|bcc|subject|body)=/i.test(field))
  return kept.length > 0 ? `${address}?${kept.join('&')}` : address
}

export function openForeignAddress(frame: HTMLIFrameElement, message: unknown): void {
  const address = foreignFrameOpenUrl(message) ?? mailAddressOf(message)
  if (address !== null && isInUse(frame)) openWindow(address, '_blank', 'noopener')
}
