// Texts pasted from other programs hold characters that no XML file may hold. Word files and books are XML.
import { withoutUnseenText } from '@quendal/kit/unseen-text'

const BREAKS = /[\v\f]/g
const FORBIDDEN =
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what the files can't hold.
  /[\u0000-\u0008\u000e-\u001f\ufffe\uffff\ue100\ue101]|[\ud800-\udbff](?![\udc00-\udfff])|(?<![\ud800-\udbff])[\udc00-\udfff]/g

/** The text without what a file can't hold, and without the marks that stand in the places of formulas. */
export const fileText = (text: string): string => withoutUnseenText(text).replace(BREAKS, ' ').replace(FORBIDDEN, '')

/** All texts in plain data, made fit for a file. */
export function withFileTexts<Value>(value: Value): Value
export function withFileTexts(value: unknown): unknown {
  if (typeof value === 'string') return fileText(value)
  if (Array.isArray(value)) return value.map((item) => withFileTexts(item))
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, withFileTexts(field)]))
}
