import { type FindJsonMember, findJsonMember, type JsonNode, type JsonScalar } from './nodes'

const PLAIN_NUMBER = /^-?\d+(?:\.\d+)?$/

/** The number that the text says, with the digits that were typed, some of which a real number may lose. */
export const numberJson = (text: string): string | undefined =>
  // JSON allows no zeros before a number.
  PLAIN_NUMBER.test(text.trim()) ? text.trim().replace(/^(-?)0+(?=\d)/, '$1') : undefined

/**
 * The value as JSON in the place of an old one, whose type it keeps: a number goes into quotes where a text stood, and a
 * text that reads as a number goes without them where a number stood.
 */
export function jsonTextOf(value: unknown, old?: JsonNode): string {
  const before = old?.kind === 'scalar' ? old.value : undefined
  if (typeof before === 'string' && typeof value === 'number') return JSON.stringify(String(value))
  const number = typeof before === 'number' && typeof value === 'string' ? numberJson(value) : undefined
  return number ?? JSON.stringify(value)
}

type Scalar = JsonScalar['value']

const isBlank = (value: Scalar | undefined) => value === undefined || value === null || value === ''

/** Whether the two are one value, of which one may be written as a text. */
export function sameCellValue(one: Scalar | undefined, other: Scalar | undefined): boolean {
  if (one === other) return true
  const isNumber = typeof one === 'number' || typeof other === 'number'
  return isNumber && !isBlank(one) && !isBlank(other) && Number(one) === Number(other)
}

/** What a field shows of the value: a text itself, a number with the digits it is written with, else nothing. */
export function writtenText(text: string, node: JsonNode | undefined): string {
  if (node?.kind !== 'scalar' || node.value === null) return ''
  return typeof node.value === 'string' ? node.value : text.slice(node.start, node.end)
}

/** What a field shows of the object's member. */
export const shownMember = (
  text: string,
  node: JsonNode | undefined,
  key: string,
  find: FindJsonMember = findJsonMember,
): string => writtenText(text, find(node, key)?.value)

/** The member's value where it is a text. */
export function textMember(node: JsonNode | undefined, key: string): string | undefined {
  const value = findJsonMember(node, key)?.value
  return value?.kind === 'scalar' && typeof value.value === 'string' ? value.value : undefined
}
