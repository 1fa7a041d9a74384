// The TypeScript types of rows, arguments and answers, as they travel in JSON.
import type { TableDoor } from '@quendal/data/doors/declarations'
import type { DatabaseFunction, Member, Relation } from './catalog'

/**
 * A leading underscore is how Postgres names an array type, so the function strips it and calls
 * itself on the element: `_int4` gives `readonly number[]`.
 */
function typeText(type: string): string {
  if (type.startsWith('_')) return `readonly ${typeText(type.slice(1))}[]`
  if (/^(int[248]|float[48]|numeric)$/.test(type)) return 'number'
  if (type === 'bool') return 'boolean'
  // The fallback is `string`: uuids, timestamps, enums and every other type not matched above end
  // here.
  return /^(jsonb?|record)$/.test(type) ? 'unknown' : 'string'
}

/** The catalog knows only of a table's column that it is never null. */
function valueText({ type, notNull }: Pick<Member, 'type' | 'notNull'>): string {
  // `unknown` already includes null, so adding `| null` would say nothing more.
  const text = typeText(type)
  return notNull || text === 'unknown' ? text : `${text} | null`
}

/**
 * `indent` is that of the closing brace; members stand two spaces deeper.
 */
function recordText(members: readonly Member[], indent: string, isOptional = (_member: Member) => false): string {
  // An empty `{}` would accept nearly any value, whereas this type refuses every named property.
  if (members.length === 0) return 'Record<string, never>'
  const lines = members.map(
    (member) => `${indent}  ${member.name}${isOptional(member) ? '?' : ''}: ${valueText(member)}`,
  )
  return ['{', ...lines, `${indent}}`].join('\n')
}

export const rowText = ({ columns }: Relation) => recordText(columns, '')

/** What an insert must name: all that neither the database nor the door fills in. */
export function newRowText({ columns }: Relation, door: TableDoor, rowName: string): string {
  // Under other rules a required `organization_id` stays in the list, and the caller has to name
  // it.
  const stamped = ['created_by', ...(['binding', 'parent'].includes(door.org.rule) ? ['organization_id'] : [])]
  const needed = columns.filter(({ name, notNull, hasDefault }) => notNull && !hasDefault && !stamped.includes(name))
  const partial = `Partial<${rowName}>`
  // With nothing needed, the `Pick` would have an empty second argument, which is not valid
  // TypeScript.
  return needed.length === 0
    ? partial
    : `${partial} & Pick<${rowName}, ${needed.map(({ name }) => `'${name}'`).join(' | ')}>`
}

/**
 * Unknown arguments accept any record, while a known empty list becomes `Record<string, never>`.
 */
export const argumentsText = ({ args }: DatabaseFunction) =>
  args ? recordText(args, '  ', ({ hasDefault }) => hasDefault === true) : 'Record<string, unknown>'

export function answerText({ answerType, answerColumns = [], returnsSet }: DatabaseFunction): string {
  if (!answerType) return returnsSet ? 'Record<string, unknown>[]' : 'unknown'
  if (answerType === 'void') return 'null'
  // Columns go before the plain type, since `record` alone would yield only `unknown`. A single
  // row may be missing, hence the null.
  if (answerColumns.length > 0) return recordText(answerColumns, '  ') + (returnsSet ? '[]' : ' | null')
  // `Array<…>` keeps an element such as `readonly number[]` whole; with `[]` appended, `readonly`
  // would apply to the outer array instead.
  return returnsSet ? `Array<${typeText(answerType)}>` : valueText({ type: answerType })
}
