import { humanizeLabel } from '@quendal/kit/format'
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { decodeKindSpan, type KindJsonSpan, repairKindSpan } from '@quendal/rich-content/kind-json/kind-spans'
import { readKindFromText } from '@quendal/rich-content/kind-json/read-kind'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { titleOf } from '../readable/titles'

const NO_KIND = 'Structured output'

/** A kind in words, also where none is known. */
export const kindWords = (kind: string | null): string => humanizeLabel(kind) || NO_KIND

/** A value of a kind in one line: its title, and what it is. */
export function kindLine(value: unknown, { plain = false }: { readonly plain?: boolean } = {}): string {
  if (!isRecord(value)) return NO_KIND
  const kind = value[KIND_KEY]
  const words = kindWords(typeof kind === 'string' ? kind : null)
  const title = titleOf(value)
  if (title === null || title === words) return words
  const signless = title.replace(/[*_`[\]]/g, '')
  return `${plain ? signless : `**${signless}**`} · ${words}`
}

/** The line for an object in a text, as far as that can be read. */
export function spanLine(span: KindJsonSpan): string {
  const json = jsonOfSpan(span)
  const value = json === null ? undefined : parseJson(json)
  return isRecord(value) ? kindLine(value) : kindWords(readKindFromText(json ?? span.decoded))
}

function jsonOfSpan(span: KindJsonSpan): string | null {
  if (span.status === 'prefix') return null
  return span.status === 'complete' ? decodeKindSpan(span) : repairKindSpan(span)
}

/** Whether the text is an object whose kind is neither a text nor an object, so that nothing can draw it. */
export function hasUnreadableKind(json: string | null): boolean {
  const value = json === null ? undefined : parseJson(json)
  if (!isRecord(value) || !Object.hasOwn(value, KIND_KEY)) return false
  const kind = value[KIND_KEY]
  return typeof kind !== 'string' && !isRecord(kind)
}
