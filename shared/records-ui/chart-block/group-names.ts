import { mapData } from '@quendal/data/results'
import { oneOf, recordsOf, textOr } from '@quendal/data/stored-values'
import { textFieldOf } from '@quendal/kit/unknown-value'
import {
  chosenKeys,
  isRowId,
  linkLabels,
  linksOf,
  type RecordsClient,
  type RecordsResult,
  relationIdsOf,
  success,
  type TableField,
} from '@quendal/records'
import { fieldKind, LINK_KINDS } from '@quendal/records/field-kinds'
import { sharedFieldOptions } from '../reads'

/** Names by the id of a record, or by the key of a choice. */
export type Names = Readonly<Record<string, string>>

const NONE = success<Names>({})

const named = (entries: readonly (readonly [id: string, name: string | null])[]): Names =>
  Object.fromEntries(entries.filter((entry): entry is [string, string] => Boolean(entry[1])))

/** A choice's label, where the field says it. */
export function choiceLabel(field: TableField, key: string): string | undefined {
  const choice = recordsOf(field.public_choices).find((one) => one.key === key)
  return textFieldOf(choice, 'label') || undefined
}

/** Whether the field's values lead to something that has a name elsewhere. */
export const isLinking = (field: TableField): boolean => oneOf(LINK_KINDS, fieldKind(field)) !== undefined

/** The names behind the values of one field that it doesn't say itself. */
export async function readNames(
  client: RecordsClient,
  field: TableField,
  values: readonly unknown[],
): Promise<RecordsResult<Names>> {
  switch (fieldKind(field)) {
    case 'relation':
    case 'member':
    case 'attachment': {
      const record_ids = [...new Set(values.flatMap(relationIdsOf))].filter(isRowId)
      return record_ids.length > 0 ? client.relationWordsMany({ field_id: field.id, record_ids }) : NONE
    }
    case 'entity_reference': {
      const { dataSource, organizationId } = client.config
      const links = new Map(values.flatMap(linksOf).map((link) => [`${link.token}:${link.id}`, link]))
      const labels = await linkLabels(dataSource, organizationId, [...links.values()])
      return mapData(labels, (all) => named(all.map(({ id, label }) => [id, label])))
    }
    case 'select':
    case 'multi_select': {
      // The field lists today's choices. Records keep those that are gone, and so does the store.
      if (values.flatMap(chosenKeys).every((key) => choiceLabel(field, key))) return NONE
      return mapData(await sharedFieldOptions(client, field.id), (options) =>
        named(recordsOf(options).map(({ id, label }) => [textOr(id, ''), textOr(label, null)])),
      )
    }
    case 'text':
    case 'long_text':
    case 'number':
    case 'currency':
    case 'percent':
    case 'datetime':
    case 'checkbox':
    case 'email':
    case 'url':
    case 'phone':
    case 'json':
    case 'lookup':
    case 'rollup':
    case 'formula':
      return NONE
  }
}
