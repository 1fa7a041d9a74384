import { isRecord } from '@quendal/kit/unknown-value'
import { isBlankKind, kindShapeFingerprint } from '@quendal/rich-content/blank-kind'

/** The member of a value that names its kind. */
export const KIND_KEY = '__kind'

/** The value's kind as it is written, the empty text too; nothing when it names none. */
export function kindOfValue(value: unknown): string | null {
  const kind = isRecord(value) && Object.hasOwn(value, KIND_KEY) ? value[KIND_KEY] : undefined
  if (typeof kind !== 'string') return null
  isBlankKind('read', kind, () => kindShapeFingerprint(value as Record<string, unknown>))
  return kind
}
