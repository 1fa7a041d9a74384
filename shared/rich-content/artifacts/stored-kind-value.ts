import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { artifactDefForKind } from '@quendal/rich-content/artifacts/types'
import { kindOfValue } from '@quendal/rich-content/kind-key'

/** Whether values of the kind can become records of their own. */
const isMaterializable = (kind: string): boolean => artifactDefForKind(kind)?.materializable === true

/** A field that was stored as the text of a kind's value, as that value. Anything else is answered unchanged. */
export function storedKindValue(stored: unknown): unknown {
  if (typeof stored !== 'string') return stored
  const text = stored.trim()
  if (!text.startsWith('{') || !text.endsWith('}')) return stored
  const value = parseJson(text)
  const kind = isRecord(value) ? kindOfValue(value) : null
  return kind && isMaterializable(kind) ? value : stored
}
