import type { Db } from '@quendal/data'
import { filledOr, recordOf, recordsOf, textOr } from '@quendal/data/stored-values'
import { relation_words_many, table_kind_facts } from '@quendal/data/tables/custom.generated'
import type { TableField } from '@quendal/data/types'
import { ownValue } from '@quendal/kit/own-value'
import {
  bindingValueOf,
  fillRelationWords,
  type KindBinding,
  type KindFacts,
  kindBindingOf,
  missingKeyLabels,
  rowAsTableKindValue,
  tableOwnKind,
} from '@quendal/records/kinds'
import { type DoorCaller, refusingCall } from '../reads/door-refusal'
import type { PortalTable } from '../reads/membership'
import type { PortalRow } from '../reads/portal-doors'
import type { RecordDocument } from '../record-words/shown-field'
import type { PortalItem } from './portal-item'

/** A row as a value that rich content can draw. */
export interface KindRow {
  readonly recordId: string
  readonly kind: string
  readonly value: Readonly<Record<string, unknown>>
  /** The fields that the kind needs and the row lacks, with the words for them. */
  readonly missing?: readonly string[]
  readonly missingLabels?: readonly string[]
  /** What names the row, where something is missing. */
  readonly title?: string
}

/** The tables whose rows a portal shows as their kind. */
export const kindTables = (items: readonly PortalItem[]): string[] => [
  ...new Set(items.flatMap(({ kind, table_id }) => (kind === 'kind' && table_id ? [table_id] : []))),
]

const withheldOf = (document: RecordDocument, visible: readonly string[]) =>
  Object.fromEntries(
    Object.keys(document)
      .filter((key) => !key.startsWith('_') && !visible.includes(key))
      .map((key) => [key, true as const]),
  )

function titleOf({ title_field }: KindFacts, document: RecordDocument) {
  const title = textOr(ownValue(document, title_field), '').trim()
  return title ? { title } : {}
}

interface SplitRow {
  readonly id: string
  readonly document: RecordDocument
  /** By field key: the values that the client may not see. */
  readonly hidden: Readonly<Record<string, true>>
}

type WordsReader = (fieldId: string, recordIds: string[]) => Promise<Record<string, string>>

async function boundRows(
  binding: KindBinding,
  facts: KindFacts,
  rows: readonly SplitRow[],
  readWords: WordsReader,
): Promise<KindRow[]> {
  let refusal: unknown
  const rememberRefusal: WordsReader = (fieldId, recordIds) =>
    readWords(fieldId, recordIds).catch((failure) => {
      refusal ??= failure
      throw failure
    })
  const withheld = [...new Set(rows.flatMap(({ hidden }) => Object.keys(hidden)))]
  const words = await fillRelationWords(binding, rows, rememberRefusal, withheld)
  // Without their words, rows would name what they are linked to as "Linked record".
  if (refusal) throw refusal
  return rows.map((row) => {
    const { value, missing } = bindingValueOf(binding, row, words)
    const lack = missing.length > 0 && {
      missing,
      missingLabels: missingKeyLabels(binding, missing, facts.fields),
      ...titleOf(facts, row.document),
    }
    return { recordId: row.id, kind: binding.kind, value, ...lack }
  })
}

/** Their rows of a table as values of the table's own kind, or of the kind that it is bound to. */
export async function rowsAsKinds(
  db: Db,
  organizationId: string,
  { table_id, visible_fields }: Pick<PortalTable, 'table_id' | 'visible_fields'>,
  rows: readonly PortalRow[],
  ask: DoorCaller = refusingCall,
): Promise<KindRow[]> {
  const stored = recordOf(await ask(db, table_kind_facts, { p_table_id: table_id }))
  const fields = recordsOf(stored.fields) as unknown as TableField[]
  const facts: KindFacts = { ...stored, id: table_id, fields, title_field: filledOr(stored.title_field, null) }
  const split = rows.map(({ id, document }) => ({ id, document, hidden: withheldOf(document, visible_fields) }))

  const ownKind = tableOwnKind(facts)
  const binding = ownKind ? null : kindBindingOf(facts)
  if (binding && binding.problem === null) {
    return boundRows(binding, facts, split, async (p_field_id, p_record_ids) => {
      const args = { p_organization_id: organizationId, p_field_id, p_record_ids }
      const found = recordsOf(await ask(db, relation_words_many, args))
      return Object.fromEntries(
        found.flatMap(({ record_id, words }) =>
          typeof record_id === 'string' && typeof words === 'string' && words ? [[record_id, words]] : [],
        ),
      )
    })
  }
  const visible = { ...facts, fields: fields.filter(({ key }) => visible_fields.includes(key)) }
  return split.map((row) => {
    const value = rowAsTableKindValue(row, visible, ownKind)
    return { recordId: row.id, kind: textOr(value.__kind, `table:${table_id}`), value }
  })
}
