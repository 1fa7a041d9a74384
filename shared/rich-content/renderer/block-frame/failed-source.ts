import { parseJson } from '@quendal/kit/parse-json'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { formatJson, parseExactly } from '@quendal/rich-content/json-text/format'
import {
  isJson5Language,
  isKindJsonText,
  readDeclaredKind,
  startsJson,
  stripLeadingComments,
  valueHasLiveKind,
} from '@quendal/rich-content/kind-json/kind-signals'
import { readKindFromText } from '@quendal/rich-content/kind-json/read-kind'
import type { Block } from '../../host/block'

/** What the text of a block still offers when its view has thrown. */
export interface FailedSource {
  readonly code: string
  readonly language?: string
  /** The value that the text holds, when a kind is named in it. */
  readonly live?: { readonly value: unknown; readonly kind: string | null }
  /** The kind that a text which still arrives begins with; empty while its name can't be read. */
  readonly arrivingKind?: string
}

const OPENS_KIND_OBJECT = /^\[?\s*\{\s*["“”]__kind["“”]\s*:/

export function readFailedSource(block: Block, isStreamActive = false): FailedSource {
  const { language } = block
  const content = stringOrEmpty(block.content)
  const text = content.trim()
  const value = startsJson(text) ? parseJson(text) : undefined
  const readable =
    value === undefined
      ? { code: content, language }
      : { code: formatJson(parseExactly(text), { style: 'pretty' }), language: 'json' }

  if (value !== undefined && isKindJsonText(text) && valueHasLiveKind(value)) {
    return { ...readable, live: { value, kind: readDeclaredKind(value) } }
  }
  if (!isStreamActive || !OPENS_KIND_OBJECT.test(stripLeadingComments(content))) return readable
  return { ...readable, arrivingKind: readKindFromText(content, { json5: isJson5Language(language) }) ?? '' }
}
