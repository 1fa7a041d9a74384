import { isRecord } from '@quendal/kit/unknown-value'
import { type ArtifactProps, resolveArtifactData } from '@quendal/rich-content/artifacts/data'
import { parseBrokenOff } from '@quendal/rich-content/json-text/extract/broken-off'
import { parseJsonLenient } from '@quendal/rich-content/json-text/lenient'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'

function parseBeginning(text: string): unknown {
  const value = parseBrokenOff(text, parseJsonLenient)
  const isTitleAlone = isRecord(value) && Object.keys(value).every((name) => name === 'title' || name === '__kind')
  return isTitleAlone ? undefined : value
}

/**
 * Reads the JSON of an artifact. Of an answer that broke off, reads what had arrived. A text that isn't JSON gives
 * nothing.
 */
export const parseArrivedJson = (text: string): unknown =>
  /^\s*[[{]/.test(text) ? (parseWrittenJson(text) ?? parseBeginning(text)) : undefined

/**
 * The value of an artifact that is written as JSON. While its text still arrives, there is none until the text is
 * whole.
 */
export const arrivedValue = ({ serverData, data, raw, isStreamActive }: ArtifactProps): unknown =>
  resolveArtifactData({ serverData, data, raw }, isStreamActive ? undefined : parseArrivedJson)
