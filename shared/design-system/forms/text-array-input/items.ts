import { parseUrl } from '@quendal/design-system/contacts/addresses'

/** An address as it is stored; a text that is none stays as it is. */
export const cleanUrl = (text: string): string => parseUrl(text).href ?? text.trim()

/** The items in a typed or pasted text. An address may hold a comma itself, but no blank after it. */
export function splitItems(text: string, areUrls = false): string[] {
  const items = text.split(areUrls ? /[\r\n]+|,(?=\s|$)/ : /[\r\n,]+/).flatMap((item) => item.trim() || [])
  return areUrls ? items.map(cleanUrl) : items
}
