import { distinctIds, listOf, textOr } from '@quendal/data/stored-values'
import type { TableField } from '@quendal/records'
import { relationIdsOf } from '@quendal/records'

/** What a relation field says of the records it may point at. */
export interface Relation {
  readonly label: string
  readonly fieldId: string
  /** The main table first. */
  readonly tableIds: readonly string[]
  /** Its filters limit the records of the main table. */
  readonly viewId?: string
  readonly multi: boolean
  /** How many records it may point at. */
  readonly max: number
}

export type RelationFieldFacts = Pick<
  TableField,
  'id' | 'key' | 'label' | 'name' | 'multi' | 'relation_target' | 'relation_max' | 'config'
> & { readonly public_choices?: unknown }

export function targetTablesOf({ relation_target, config }: Pick<TableField, 'relation_target' | 'config'>): string[] {
  const main = textOr(relation_target, '')
  if (!main) return []
  return config?.target_mode === 'several' ? distinctIds([main, ...listOf(config.target_tables)]) : [main]
}

/** What a field stores: one id, a list of them where it holds several, or null. */
export type RelationFieldValue = string | readonly string[] | null

export const pickedIdsOf = (value: unknown): string[] => relationIdsOf(value)

/** The value after one of its records was pressed; nothing when it is full. */
export function valueAfterPick(
  { multi, max }: Pick<Relation, 'multi' | 'max'>,
  picked: readonly string[],
  id: string,
): RelationFieldValue | undefined {
  if (!multi) return picked.includes(id) ? null : id
  if (!picked.includes(id)) return picked.length < max ? [...picked, id] : undefined
  const rest = picked.filter((one) => one !== id)
  return rest.length > 0 ? rest : null
}
