import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, isPlainRecord, isRecord, stringOrEmpty, textOf } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../../turn/state'
import {
  FILE_INLINE_DEFAULT_CHARS,
  FILE_SOURCE_KINDS,
  LAZY_SOURCE_DEFAULT_MAX,
  RESERVED_CONSUMED_KEYS,
  RICH_ENVELOPE_KEYS,
} from './constants'

export const isCharLimit = (value: unknown): value is number => Number.isInteger(value) && (value as number) >= 0

const hasOnlyEnvelopeKeys = (value: ServerRecord) => Object.keys(value).every((key) => RICH_ENVELOPE_KEYS.includes(key))

/** An envelope holds a value in `content`, beside fields that say how to treat it. */
export const isRichEnvelope = (value: unknown): value is ServerRecord =>
  isPlainRecord(value) && Object.hasOwn(value, 'content') && hasOnlyEnvelopeKeys(value)

/** This envelope has no content, but says where the service finds it. */
const isLazyEnvelope = (value: unknown): value is ServerRecord =>
  isPlainRecord(value) &&
  !Object.hasOwn(value, 'content') &&
  isRecord(value.source) &&
  typeof value.source.kind === 'string' &&
  hasOnlyEnvelopeKeys(value)

export const isEnvelope = (value: unknown): value is ServerRecord => isRichEnvelope(value) || isLazyEnvelope(value)

function looksLikeUuid(value: unknown): boolean {
  const text = stringOrEmpty(value)
    .trim()
    .replace(/urn:|uuid:/gi, '')
  return /^[\da-f]{32}$/i.test(text.replace(/^\{+|\}+$/g, '').replaceAll('-', ''))
}

const isTaggedReference = (value: unknown): value is ServerRecord =>
  isPlainRecord(value) && (value.envelope ?? value.__kind) === 'resource_ref'

const resourceTypeOf = (value: ServerRecord) => stringOrEmpty(value.resource_type ?? value.type).trim()

const isResourceReference = (value: unknown): value is ServerRecord =>
  isTaggedReference(value) && resourceTypeOf(value) !== '' && looksLikeUuid(value.resource_id ?? value.id)

const isIdOf = (key: string, value: unknown) => key.endsWith('_id') && looksLikeUuid(value)

/** The value without what its envelope says of it. */
export function splitContextValue(value: unknown): { readonly content: unknown; readonly overrides: ServerRecord } {
  if (!isEnvelope(value)) return { content: value, overrides: {} }
  const { content = null, ...overrides } = value
  return { content, overrides }
}

/** The service looks up what stands for the value. */
export function isServerResolved(key: string, value: unknown): boolean {
  const content = isRichEnvelope(value) ? value.content : value
  return isTaggedReference(content) || isIdOf(key.trim().toLowerCase(), content)
}

/** The service reads the value as an order, and takes it only as it is. */
export const isWireDirective = (key: string, value: unknown): boolean =>
  ownValue(RESERVED_CONSUMED_KEYS, key) !== undefined || isTaggedReference(value) || isIdOf(key, value)

const hasNoContent = (value: ServerRecord) => isRecord(value.source) && (value.content ?? null) === null

/** The page doesn't hold the content, so it can't know its size. */
export const isLazySource = (value: unknown): boolean =>
  isResourceReference(value) || (isEnvelope(value) && hasNoContent(value))

/** The limit that the service sets on a value that it looks up; null when that is none of its business. */
export function serverDefaultMax(
  value: unknown,
  { fileInlineDefault }: { readonly fileInlineDefault?: number } = {},
): number | null {
  const fileDefault = isCharLimit(fileInlineDefault) ? fileInlineDefault : FILE_INLINE_DEFAULT_CHARS
  if (isResourceReference(value)) return FILE_SOURCE_KINDS.includes(resourceTypeOf(value)) ? fileDefault : 0
  if (!isEnvelope(value)) return null
  if (isCharLimit(value.default_max_inline_chars)) return value.default_max_inline_chars
  if (!hasNoContent(value)) return null
  const resourceType = stringOrEmpty(fieldOf(fieldOf(value.source, 'extra'), 'resource_type'))
  const kinds = [stringOrEmpty(fieldOf(value.source, 'kind')), resourceType]
  if (kinds.some((kind) => FILE_SOURCE_KINDS.includes(kind))) return fileDefault
  return resourceType !== '' ? 0 : LAZY_SOURCE_DEFAULT_MAX
}

function textForm(value: unknown): string {
  if (typeof value === 'string') return value
  try {
    return JSON.stringify(value, null, 2) ?? ''
  } catch {
    // JSON can't hold a value that contains itself, nor a big integer.
    return textOf(value)
  }
}

/** The value's size for the service, which counts characters and not their halves. */
export function contextValueChars(value: unknown): number {
  if (value === undefined || value === null) return 0
  const text = textForm(value)
  return text.length - (text.match(/[\ud800-\udbff][\udc00-\udfff]/g)?.length ?? 0)
}

export function hasNothingToSend(value: unknown): boolean {
  if (value === undefined || value === null) return true
  if (typeof value === 'string') return value.trim() === ''
  if (Array.isArray(value)) return value.length === 0
  if (!isPlainRecord(value) || Object.hasOwn(value, '__kind') || Object.hasOwn(value, 'envelope')) return false
  if (isRichEnvelope(value)) return (value.source ?? null) === null && hasNothingToSend(value.content)
  return Object.keys(value).length === 0
}

export const hasNothingToSendFor = (
  value: unknown,
  { alwaysAvailable = false }: { readonly alwaysAvailable?: boolean } = {},
): boolean => (value ?? null) === null || (!alwaysAvailable && hasNothingToSend(value))
