import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { parseBrokenOff } from '@quendal/rich-content/json-text/extract/broken-off'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'

const FENCED = /```(?:json)?([\s\S]*?)```/

/** Reads the JSON that the text is, or that stands in its first fence. Throws when there is none. */
export function parseFencedJson(source: string): unknown {
  const text = source.trim()
  // A text inside the value may hold a fence, too.
  const [, fenced = text] = (text.startsWith('{') ? null : FENCED.exec(text)) ?? []
  return parseWrittenJson(fenced) ?? JSON.parse(fenced.trim())
}

/**
 * Reads the same from an answer that may have broken off. It then ends with the last object that was whole: half a row
 * of values, or half an instruction, would mislead.
 */
export const parseWholeObjects = (source: string): unknown =>
  nullIfThrown(() => parseFencedJson(source)) ?? parseBrokenOff(source.slice(0, source.lastIndexOf('}') + 1))
