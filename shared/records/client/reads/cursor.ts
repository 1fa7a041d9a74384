import { base64UrlEncode, base64UrlToText } from '@quendal/auth/base64url'
import type { Stored } from '@quendal/data/stored-values'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isRecord } from '@quendal/kit/unknown-value'

/**
 * Without a checksum, a cursor with one changed letter would lead to another place in the list. It catches accidents
 * and is no protection against tampering.
 */
const checksumOf = (text: string) =>
  [...text].reduce((sum, letter) => (Math.imul(sum, 31) + letter.charCodeAt(0)) >>> 0, 7).toString(36)

export function encodeCursor(cursor: Stored): string {
  const body = base64UrlEncode(new TextEncoder().encode(JSON.stringify(cursor)))
  return `${body}.${checksumOf(body)}`
}

/** Returns nothing for a damaged cursor. */
export function decodeCursor(text: string): Stored | undefined {
  const [body = ''] = text.split('.')
  const cursor: unknown =
    text === `${body}.${checksumOf(body)}` && nullIfThrown(() => JSON.parse(base64UrlToText(body)))
  return isRecord(cursor) ? cursor : undefined
}
