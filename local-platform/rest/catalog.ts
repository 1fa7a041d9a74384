import type { Database } from '../database'

export const SERVED_SCHEMAS = [
  'public',
  'iam',
  'hub',
  'platform',
  'projects',
  'ops',
  'custom',
  'content_ir',
  'app',
  'ui',
  'appointment',
  'chat',
  'canvas',
  'transcripts',
  'stand_in',
]

export interface Column {
  readonly name: string
  /** As PostgreSQL writes it, so it can stand in a statement. The same holds for `default`. */
  readonly type: string
  readonly default?: string | null
}

/** Whatever has rows: a table, a view, or what a function answers. */
export interface Relation {
  readonly schema: string
  readonly name: string
  readonly columns: readonly Column[]
}

export interface Table extends Relation {
  readonly primaryKey: readonly string[]
}

interface ForeignKey {
  readonly name: string
  /** Both tables are named with their schema. */
  readonly from: string
  readonly columns: readonly string[]
  readonly to: string
  readonly referenced: readonly string[]
  /** Whether at most one row can point at each row of `to`. */
  readonly unique: boolean
}

export interface Routine {
  readonly schema: string
  readonly name: string
  readonly parameters: readonly Column[]
  /** The parameters without a default come first. */
  readonly required: number
  readonly writes: boolean
  readonly returnsSet: boolean
  readonly returnType: string
  /** The table or row type that it answers, if any. */
  readonly rowType: string | null
  /** The columns of `returns table (…)`. */
  readonly columns: readonly Column[]
}

export interface Schemas {
  readonly tables: readonly Table[]
  readonly foreignKeys: readonly ForeignKey[]
  readonly routines: readonly Routine[]
}

export const qualified = ({ schema, name }: Pick<Relation, 'schema' | 'name'>) => `${schema}.${name}`

const nameOf = (relation: string) =>
  `(select relnamespace::regnamespace || '.' || relname from pg_class where oid = ${relation})`

const columnNames = (relation: string, numbers: string) => `array(
  select attname::text from pg_attribute where attrelid = ${relation} and attnum = any (${numbers})
  order by array_position(${numbers}, attnum))`

const TABLES = `
  select c.relnamespace::regnamespace::text as schema, c.relname as name,
    (select coalesce(json_agg(json_build_object(
        'name', attname, 'type', format_type(atttypid, -1), 'default', pg_get_expr(adbin, adrelid)) order by attnum), '[]')
      from pg_attribute left join pg_attrdef on (adrelid, adnum) = (attrelid, attnum)
      where attrelid = c.oid and attnum > 0 and not attisdropped) as columns,
    ${columnNames('c.oid', 'k.conkey')} as "primaryKey"
  from pg_class c left join pg_constraint k on k.conrelid = c.oid and k.contype = 'p'
  where c.relkind in ('r', 'v', 'm', 'p', 'c') and c.relnamespace::regnamespace::text not in ('pg_catalog', 'information_schema')`

const FOREIGN_KEYS = `
  select k.conname as name, ${nameOf('k.conrelid')} as "from", ${columnNames('k.conrelid', 'k.conkey')} as columns,
    ${nameOf('k.confrelid')} as "to", ${columnNames('k.confrelid', 'k.confkey')} as referenced,
    exists (select from pg_constraint u where u.conrelid = k.conrelid and u.contype in ('p', 'u') and u.conkey <@ k.conkey) as "unique"
  from pg_constraint k where k.contype = 'f'`

const routineColumns = (modes: string) => `(
  select coalesce(json_agg(json_build_object('name', name, 'type', format_type(type, -1)) order by place), '[]')
  from unnest(coalesce(proallargtypes, proargtypes::oid[]), proargnames, proargmodes) with ordinality a (type, name, mode, place)
  where coalesce(mode, 'i') in (${modes}))`

const ROUTINES = `
  select pronamespace::regnamespace::text as schema, proname as name, ${routineColumns(`'i', 'b'`)} as parameters,
    pronargs - pronargdefaults as required, provolatile = 'v' as writes, proretset as "returnsSet",
    format_type(prorettype, null) as "returnType", ${nameOf('typrelid')} as "rowType",
    ${routineColumns(`'o', 'b', 't'`)} as columns
  from pg_proc join pg_type on pg_type.oid = prorettype
  where prokind = 'f' and typname <> 'trigger' and pronamespace::regnamespace::text = any ($1)`

/** What the database holds, read on first need. Every name and type in a statement comes from here. */
export class Catalog {
  #known: Promise<Schemas> | undefined

  constructor(private readonly database: Database) {}

  read(): Promise<Schemas> {
    this.#known ??= Promise.all([
      this.database.rows<Table>(TABLES),
      this.database.rows<ForeignKey>(FOREIGN_KEYS),
      this.database.rows<Routine>(ROUTINES, [SERVED_SCHEMAS]),
    ]).then(([tables, foreignKeys, routines]) => ({ tables, foreignKeys, routines }))
    return this.#known
  }

  forget(): void {
    this.#known = undefined
  }
}
