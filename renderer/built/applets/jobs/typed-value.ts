import type { KindEnvelope } from '@quendal/applets/contract'
import { typedResult } from '@quendal/intelligence/outcome/found-data'
import { loadChunk } from '@quendal/kit/chunk-loading'
import { extractJsonBlocks } from '@quendal/rich-content/json-text/extract'

const isEnvelope = (value: ReturnType<typeof typedResult>): value is KindEnvelope =>
  value !== null && String(value.__kind).trim() !== ''

/** The value when it names its kind, also as the JSON of one; else null. */
export function typedValueOf(value: unknown): KindEnvelope | null {
  const typed = typedResult(value)
  return isEnvelope(typed) ? typed : null
}

interface FoundValue {
  readonly value: KindEnvelope
  /** The text says nothing else. */
  readonly isAlone: boolean
}

/** The first value in a text that names its kind. */
export function typedValueIn(text: string): FoundValue | null {
  if (!text.includes('__kind')) return null
  for (const { value, startIndex, endIndex } of extractJsonBlocks(text)) {
    const typed = typedValueOf(value)
    if (typed) return { value: typed, isAlone: (text.slice(0, startIndex) + text.slice(endIndex)).trim() === '' }
  }
  return null
}

/**
 * The first one that the text also shows. In a comment or a link's title, a planted text can have a model write another one:
 * whoever reads the bill that is drawn, and presses "Pay" below it, would pay that.
 */
export async function shownValueIn(text: string): Promise<FoundValue | null> {
  const found = typedValueIn(text)
  if (!found || found.isAlone) return found
  const { shownMarkdown } = await loadChunk(() => import('@quendal/rich-content/rich-copy/shown-markdown'))
  return typedValueIn(shownMarkdown(text))
}
