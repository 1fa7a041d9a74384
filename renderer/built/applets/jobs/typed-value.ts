import type { KindEnvelope } from '@quendal/applets/contract'
import { typedResult } from '@quendal/intelligence/outcome/found-data'
import { extractJsonBlocks } from '@quendal/rich-content/json/extract'

const isEnvelope = (value: ReturnType<typeof typedResult>): value is KindEnvelope =>
  value !== null && String(value.__kind).trim() !== ''

/** The value when it names its kind, also as the JSON of one; else null. */
export function typedValueOf(value: unknown): KindEnvelope | null {
  const typed = typedResult(value)
  return isEnvelope(typed) ? typed : null
}

/** The first value in a text that names its kind. */
export function typedValueIn(text: string): KindEnvelope | null {
  if (!text.includes('__kind')) return null
  for (const { value } of extractJsonBlocks(text)) {
    const typed = typedValueOf(value)
    if (typed) return typed
  }
  return null
}
