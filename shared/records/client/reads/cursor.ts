import { base64UrlEncode, base64UrlToText } from '@quendal/auth/base64url'
import type { Stored } from '@quendal/data/stored-values'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isRecord } from '@quendal/kit/unknown-value'

/** One changed letter would else still decode, to another place in the list. It is no protection against intent. */
const checksumOf = (text: string) =>
  [...text].reduce((sum, letter) => (Math.imul(sum, 31) + letter.charCodeAt(0)) >>> 0, 7).toString(36)

export function encodeCursor(cursor: Stored): string {
  const body = base64UrlEncode(new TextEncoder().encode(JSON.stringify(cursor)))
  return `${body}.${checksumOf(body)}`
}

/** Nothing for a damaged one. */
export function decodeCursor(text: string): Stored | undefined {
  const [body = ''] = text.split('.')
  const cursor: unknown =
    text === `${body}.${checksumOf(body)}` && nullIfThrown(() => JSON.parse(base64UrlToText(body)))
  return isRecord(cursor) ? cursor : undefined
}
