// A record as the kind that its table is bound to.

import { distinctIds } from '@quendal/data/stored-values'
import type { RecordValues } from '@quendal/data/types'
import { ownValue } from '@quendal/kit/own-value'
import type { SplitDocument } from '../documents'
import { relationIdsOf } from '../values/relation-value'
import type { KindBinding, ThroughField } from './binding'
import type { KindValue } from './facts'

type ById<Value> = Readonly<Record<string, Value>>

/** By the link's field id, then by record id. */
export type LinkWords = ById<ById<string>>

/** By the link's field key, then by record id. */
export type LinkedDocuments = ById<ById<RecordValues>>

type Reader<Found> = (id: string, recordIds: string[]) => Promise<Found | null | undefined>

/** Reads for all links at once. A link is left out when it is hidden, names no record or cannot be read. */
async function readEachLink<Found>(
  links: readonly { readonly name: string; readonly key: string; readonly source: string | null }[],
  documents: readonly RecordValues[],
  read: Reader<Found>,
  hidden: readonly string[],
): Promise<[string, Found][]> {
  const reads = links.map(async ({ name, key, source }): Promise<[string, Found][]> => {
    const ids = distinctIds(documents.flatMap((document) => relationIdsOf(ownValue(document, key))))
    if (!source || hidden.includes(key) || ids.length === 0) return []
    try {
      const found = await read(source, ids)
      return found ? [[name, found]] : []
    } catch {
      // The value is still worth showing without this link.
      return []
    }
  })
  return (await Promise.all(reads)).flat()
}

/** The words of the records that the binding's relations name. `readWords` is given a field id and record ids. */
export async function fillRelationWords(
  binding: KindBinding,
  rows: readonly Pick<SplitDocument, 'document'>[],
  readWords: Reader<ById<string>>,
  hidden: readonly string[] = [],
): Promise<LinkWords> {
  const links = Object.entries(binding.links ?? {}).map(([key, fieldId]) => ({
    name: fieldId ?? '',
    key,
    source: fieldId,
  }))
  const documents = rows.map(({ document }) => document)
  return Object.fromEntries(await readEachLink(links, documents, readWords, hidden))
}

const visibleValuesOf = ({ document, hidden }: SplitDocument) =>
  Object.fromEntries(Object.entries(document).filter(([key]) => !Object.hasOwn(hidden, key)))

/** The records that the binding reads values of. `readMany` is given a table id and record ids. */
export async function readLinkedDocuments(
  binding: KindBinding,
  documents: readonly RecordValues[],
  readMany: Reader<readonly (SplitDocument & { readonly id: string })[]>,
  hidden: readonly string[] = [],
): Promise<LinkedDocuments> {
  const tables = new Map(Object.values(binding.through ?? {}).map(({ link, table_id }) => [link, table_id]))
  const links = [...tables].map(([key, source]) => ({ name: key, key, source }))
  const read = await readEachLink(links, documents, readMany, hidden)
  return Object.fromEntries(
    read.map(([link, rows]) => [link, Object.fromEntries(rows.map((row) => [row.id, visibleValuesOf(row)]))]),
  )
}

const isFilled = (value: unknown) => value !== null && value !== undefined && value !== ''

function wordsFor(value: unknown, words: ById<string> = {}): string | undefined {
  const labels = relationIdsOf(value).map((id) => ownValue(words, id) || 'Linked record')
  return labels.length > 0 ? labels.join(', ') : undefined
}

function valueThrough({ field }: ThroughField, linkValue: unknown, linked: ById<RecordValues> = {}): unknown {
  const ids = relationIdsOf(linkValue)
  const values = ids
    .map((id) => ownValue(ownValue(linked, id) ?? {}, field))
    .filter((value) => isFilled(value) && !(Array.isArray(value) && value.length === 0))
  return ids.length === 1 || values.length === 0 ? values[0] : values
}

export interface BoundValue {
  readonly value: KindValue
  /** The required fields of the kind that the value lacks. */
  readonly missing: readonly string[]
}

export function kindValueOf(
  binding: KindBinding,
  document: RecordValues,
  hidden: readonly string[] = [],
  words: LinkWords = {},
  linked: LinkedDocuments = {},
  recordId?: string,
): BoundValue {
  const { kind, fields, links = {}, through = {}, record_id_fields = [], required } = binding
  const shown = (key: string) => (hidden.includes(key) ? undefined : ownValue(document, key))
  const plainValue = (key: string) =>
    Object.hasOwn(links, key) ? wordsFor(shown(key), ownValue(words, links[key] ?? '')) : shown(key)

  const entries = [
    ...Object.entries(fields).map(([name, key]) => [name, plainValue(key)]),
    ...Object.entries(through).map(([name, far]) => [
      name,
      valueThrough(far, shown(far.link), ownValue(linked, far.link)),
    ]),
    ...record_id_fields.map((name) => [name, recordId]),
  ]
  const value: KindValue = { __kind: kind, ...Object.fromEntries(entries.filter(([, held]) => isFilled(held))) }
  return { value, missing: required.filter((name) => !Object.hasOwn(value, name)) }
}

/** The same for a row of a list. */
export const bindingValueOf = (
  binding: KindBinding,
  row: Pick<SplitDocument, 'document'> & Partial<SplitDocument> & { readonly id?: string },
  words?: LinkWords,
) => kindValueOf(binding, row.document, Object.keys(row.hidden ?? {}), words, {}, row.id)
