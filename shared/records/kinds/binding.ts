import { filledOr, recordOf, type Stored, textOr, textsOf } from '@quendal/data/stored-values'
import { isRelation, type TableField } from '@quendal/data/types'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { linkTokensOf } from '../values/relation-value'
import { columnLabelOf, type KindFacts, takesPart } from './facts'

/** Takes a value from the records that a relation points at. */
export interface ThroughField {
  readonly link: string
  readonly field: string
  readonly table_id: string | null
}

/** Which of a table's fields fills which field of a kind. */
export interface KindBinding {
  readonly kind: string
  /** The table field's key, by kind field. */
  readonly fields: Readonly<Record<string, string>>
  readonly required: readonly string[]
  /** Why the binding cannot be used; null when it can. */
  readonly problem: string | null
  /** For each bound relation, by its key: the id of the field whose words name the linked records. */
  readonly links?: Readonly<Record<string, string | null>>
  readonly through?: Readonly<Record<string, ThroughField>>
  readonly record_id_fields?: readonly string[]
}

const relationOf = (fields: readonly TableField[], key: unknown) =>
  fields.find((field) => field.key === key && isRelation(field))

const reachesOneTable = (relation: TableField) => linkTokensOf(relation).length === 0

function linkFieldIdsOf(keys: readonly string[], fields: readonly TableField[]) {
  return keys.flatMap((key) => {
    const relation = relationOf(fields, key)
    return relation ? [[key, reachesOneTable(relation) ? textOr(relation.id, null) : null] as const] : []
  })
}

function throughFieldOf(source: Stored, fields: readonly TableField[]): ThroughField | undefined {
  const [link, field] = [filledOr(source.link, undefined), filledOr(source.field, undefined)]
  const relation = relationOf(fields, link)
  if (source.record_id === true || !link || !field || !relation || !reachesOneTable(relation)) return undefined
  return { link, field, table_id: filledOr(relation.relation_target, null) }
}

export function kindBindingOf(facts: Partial<Pick<KindFacts, 'kind_binding' | 'fields'>>): KindBinding | null {
  const { fields: tableFields = [] } = facts
  const stored = recordOf(facts.kind_binding)
  const kind = textOr(stored.kind, '').trim()
  if (!kind || !isRecord(stored.fields)) return null

  const entries = Object.entries(stored.fields).filter(([name]) => takesPart(name))
  const plain = entries.flatMap(([name, key]) => (key && typeof key === 'string' ? [[name, key] as const] : []))
  const links = linkFieldIdsOf(Object.values(Object.fromEntries(plain)), tableFields)
  const through = entries.flatMap(([name, source]) => {
    const found = throughFieldOf(recordOf(source), tableFields)
    return found ? [[name, found] as const] : []
  })
  const recordIdFields = entries.filter(([, source]) => recordOf(source).record_id === true).map(([name]) => name)
  const problem = textOr(stored.problem, '')
  return {
    kind,
    fields: Object.fromEntries(plain),
    required: textsOf(stored.required).filter((name) => name !== '__kind'),
    problem: problem.trim() ? problem : null,
    ...(links.length > 0 && { links: Object.fromEntries(links) }),
    ...(through.length > 0 && { through: Object.fromEntries(through) }),
    ...(recordIdFields.length > 0 && { record_id_fields: recordIdFields }),
  }
}

/** What people call the columns that would fill these kind fields. A kind field without a column keeps its own name. */
export function missingKeyLabels(binding: KindBinding, missing: readonly string[], fields: readonly TableField[]) {
  return missing.map((name) => {
    const key = ownValue(binding.fields, name) ?? ownValue(binding.through ?? {}, name)?.link
    const field = fields.find((candidate) => candidate.key === key)
    return field ? columnLabelOf(field) : name
  })
}
