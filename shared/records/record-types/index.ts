// One word for every kind of thing that the platform keeps as a record. Notices of changes, links and fields name types
// by it.
import { ownValue } from '@quendal/kit/own-value'
import { ENTRIES, FEATURES_OF_SCHEMAS, type RecordTypeEntry } from './catalogue'
import { ALIASES, TABLES_BY_SCHEMA, TYPES_WITHOUT_TABLE } from './tables'

export type { RecordTypeEntry } from './catalogue'

/** "name:type" pairs; a name alone is its own type. */
const pairsOf = (text: string): [name: string, type: string][] =>
  text
    .trim()
    .split(/\s+/)
    .map((pair) => {
      const [name = '', type = name] = pair.split(':')
      return [name, type]
    })

const TABLES = Object.entries(TABLES_BY_SCHEMA).flatMap(([schema, tables]) =>
  pairsOf(tables).map(([table, type]) => ({ schema, table: `${schema}.${table}`, type })),
)

/** By schema and name, such as "projects.tasks". */
export const RECORD_TYPE_TABLES: ReadonlyMap<string, string> = new Map(TABLES.map(({ table, type }) => [table, type]))
export const RECORD_TYPE_ALIASES: ReadonlyMap<string, string> = new Map(pairsOf(ALIASES))

/** All types, by the alphabet. */
export const RECORD_TYPE_TOKENS: readonly string[] = [
  ...new Set([...RECORD_TYPE_TABLES.values(), ...RECORD_TYPE_ALIASES.values(), ...TYPES_WITHOUT_TABLE.split(' ')]),
].sort()

const tokens: ReadonlySet<string> = new Set(RECORD_TYPE_TOKENS)

const schemaOf: ReadonlyMap<string, string> = new Map(TABLES.map(({ schema, type }) => [type, schema]))

/** What each type is shown as. */
export const RECORD_TYPES: ReadonlyMap<string, RecordTypeEntry> = new Map(
  RECORD_TYPE_TOKENS.map((token) => {
    const feature = ownValue(FEATURES_OF_SCHEMAS, schemaOf.get(token))
    return [token, ownValue(ENTRIES, token) ?? (feature ? { feature } : {})]
  }),
)

export const recordTypeForTable = (schema: string, table: string): string | undefined =>
  RECORD_TYPE_TABLES.get(`${schema}.${table}`)

export const isRecordTypeToken = (value: unknown): value is string => typeof value === 'string' && tokens.has(value)

/** The type that a word means, which may be one of its other names. */
export function resolveRecordType(value: string | null | undefined): string | undefined {
  if (!value) return undefined
  return tokens.has(value) ? value : RECORD_TYPE_ALIASES.get(value)
}

export function archivedKindOf(value: string | null | undefined): string | undefined {
  return RECORD_TYPES.get(resolveRecordType(value) ?? '')?.archivedKind
}
