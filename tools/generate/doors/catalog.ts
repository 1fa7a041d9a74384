/*
 * Asks PostgreSQL's own catalog which relations, functions and foreign keys the listed schemas
 * have, and what the database roles may do with them. Each query names its result columns after
 * the fields of the interface that describes its rows, so a field and its alias have to change
 * together. `readCatalog` runs the three queries, and `tableDoorOf`, `functionDoorOfOverloads` and
 * `doorFiles` work from its result without asking the database again.
 */
import type { DatabaseRole } from '@quendal/data/doors/declarations'
import type { Database } from '@quendal/local-platform/database'

/** The schemas whose tables and functions get doors. */
const SCHEMAS = [
  'app',
  'appointment',
  'content_ir',
  'custom',
  'hub',
  'iam',
  'ops',
  'platform',
  'projects',
  'public',
  'ui',
]

/** A column, an argument, or a column of a function's rows. */
export interface Member {
  readonly name: string
  /** As PostgreSQL's catalog names it: `int4`, `uuid`, and `_uuid` for a list of them. */
  readonly type: string
  /**
   * Filled for the columns of relations; the query for functions does not set it.
   */
  readonly notNull?: boolean
  /**
   * True for identity columns too. For arguments it means that a call may leave them out.
   */
  readonly hasDefault?: boolean
}

/**
 * Visitors are the role `anon`, persons the role `authenticated`. A grant on the whole table
 * counts for each of its columns.
 */
export interface Column extends Member {
  readonly visitorReads: boolean
  readonly personReads: boolean
  readonly personUpdates: boolean
}

export interface Relation {
  readonly schema: string
  readonly name: string
  /**
   * `table`, `view`, `materialized_view` or `foreign_table`. A partitioned table counts as
   * `table`.
   */
  readonly kind: string
  /**
   * In the order of the key, not of the columns: `primary key (b, a)` gives b, then a. Empty
   * without a primary key.
   */
  readonly key: readonly string[]
  readonly columns: readonly Column[]
  /** A trigger tells the realtime service of its changes. */
  readonly broadcasts: boolean
}

export interface DatabaseFunction {
  readonly schema: string
  readonly name: string
  readonly roles: readonly DatabaseRole[]
  /** It is marked neither stable nor immutable. */
  readonly writes: boolean
  readonly returnsSet: boolean
  /** Absent, as are the next two, for a function that the local platform does not have. */
  readonly args?: readonly Member[]
  /**
   * For a set, the type of one row: `setof custom.links` gives `links`, with `returnsSet` true.
   */
  readonly answerType?: string
  /**
   * Empty for a function that answers with a plain value, such as an integer.
   */
  readonly answerColumns?: readonly Member[]
}

/** A foreign key between two relations, by qualified names. */
export interface Reference {
  /**
   * The relation that holds the foreign key.
   */
  readonly from: string
  readonly to: string
  /** At most one row of `from` points at a row of `to`. */
  readonly isUnique: boolean
}

export interface Catalog {
  readonly relations: readonly Relation[]
  /** An overloaded function stands here once for each overload. */
  readonly functions: readonly DatabaseFunction[]
  readonly references: readonly Reference[]
}

/**
 * A relation is listed when `anon` or `authenticated` may select, insert or update at least one
 * column; a grant to delete is not enough. Conditions on `attnum` and `attisdropped` keep out
 * system columns and dropped ones. The cast of 'realtime' to a schema fails if the database has no
 * such schema, and the whole query with it.
 */
const RELATIONS = `
  select n.nspname as schema, c.relname as name,
    case c.relkind when 'v' then 'view' when 'm' then 'materialized_view' when 'f' then 'foreign_table' else 'table' end as kind,
    array(
      select a.attname::text from pg_constraint k, unnest(k.conkey) with ordinality as part(number, place), pg_attribute a
      where k.conrelid = c.oid and k.contype = 'p' and a.attrelid = c.oid and a.attnum = part.number order by part.place
    ) as key,
    (select jsonb_agg(jsonb_build_object(
        'name', a.attname, 'type', t.typname, 'notNull', a.attnotnull, 'hasDefault', a.atthasdef or a.attidentity <> '',
        'visitorReads', has_column_privilege('anon', c.oid, a.attnum, 'select'),
        'personReads', has_column_privilege('authenticated', c.oid, a.attnum, 'select'),
        'personUpdates', has_column_privilege('authenticated', c.oid, a.attnum, 'update')) order by a.attnum)
      from pg_attribute a join pg_type t on t.oid = a.atttypid
      where a.attrelid = c.oid and a.attnum > 0 and not a.attisdropped) as columns,
    exists (
      select from pg_trigger g join pg_proc p on p.oid = g.tgfoid
      where g.tgrelid = c.oid and p.pronamespace = 'realtime'::regnamespace) as broadcasts
  from pg_class c join pg_namespace n on n.oid = c.relnamespace
  where n.nspname = any($1) and c.relkind in ('r', 'p', 'v', 'm', 'f')
    and (has_any_column_privilege('authenticated', c.oid, 'select, insert, update')
      or has_any_column_privilege('anon', c.oid, 'select, insert, update'))
  order by n.nspname, c.relname`

/**
 * PostgreSQL leaves `proallargtypes` and `proargmodes` null when a function has plain input
 * arguments alone, hence the fallbacks. Defaults belong to the last arguments, so these are
 * numbered from the end: with one default in `(p_ids, p_limit)`, `p_limit` is number 1 and has it,
 * `p_ids` is number 2 and has not. Answer columns come from output parameters, or else from the
 * columns of the returned row type. Sorting overloads by their arguments under collation "C" keeps
 * their order the same in every locale.
 */
const FUNCTIONS = `
  with parameter as (
    select p.oid, given.place, given.name, t.typname as type, coalesce(given.mode, 'i') in ('i', 'b', 'v') as is_argument,
      coalesce(given.mode, 'i') in ('o', 'b', 't') as is_answer
    from pg_proc p,
      unnest(coalesce(p.proallargtypes, p.proargtypes::oid[]), p.proargnames, p.proargmodes)
        with ordinality as given(type, name, mode, place)
      join pg_type t on t.oid = given.type
    where p.pronamespace::regnamespace::text = any($1)
  ), argument as (
    select *, row_number() over (partition by oid order by place desc) as from_end from parameter where is_argument
  )
  select n.nspname as schema, p.proname as name, p.provolatile = 'v' as writes, p.proretset as "returnsSet",
    array(
      select role from unnest(array['anon', 'authenticated', 'service_role']) role
      where has_function_privilege(role, p.oid, 'execute')) as roles,
    (select coalesce(jsonb_agg(
        jsonb_build_object('name', name, 'type', type, 'hasDefault', from_end <= p.pronargdefaults) order by place), '[]')
      from argument where oid = p.oid) as args,
    t.typname as "answerType",
    coalesce(
      (select jsonb_agg(jsonb_build_object('name', name, 'type', type) order by place)
        from parameter where oid = p.oid and is_answer),
      (select jsonb_agg(jsonb_build_object('name', a.attname, 'type', u.typname) order by a.attnum)
        from pg_attribute a join pg_type u on u.oid = a.atttypid
        where a.attrelid = t.typrelid and a.attnum > 0 and not a.attisdropped),
      '[]') as "answerColumns"
  from pg_proc p join pg_namespace n on n.oid = p.pronamespace join pg_type t on t.oid = p.prorettype
  where n.nspname = any($1) and p.prokind = 'f' and t.typname <> 'trigger'
  order by n.nspname, p.proname, pg_get_function_identity_arguments(p.oid) collate "C"`

/**
 * A reference is unique when all columns of some primary key or unique constraint are among those
 * of the foreign key. A unique `project_id` makes a key on `project_id` unique; a constraint on
 * `project_id` and another column would not. Grants are not asked about, so an end may be a
 * relation that `RELATIONS` leaves out.
 */
const REFERENCES = `
  select format('%s.%s', f.relnamespace::regnamespace, f.relname) as "from",
    format('%s.%s', t.relnamespace::regnamespace, t.relname) as "to",
    exists (
      select from pg_constraint u
      where u.conrelid = k.conrelid and u.contype in ('p', 'u') and u.conkey <@ k.conkey) as "isUnique"
  from pg_constraint k join pg_class f on f.oid = k.conrelid join pg_class t on t.oid = k.confrelid
  where k.contype = 'f' and f.relnamespace::regnamespace::text = any($1) and t.relnamespace::regnamespace::text = any($1)`

/**
 * Opening and closing the database is left to the caller. `SCHEMAS` is wrapped in a list because
 * all the names together are the one parameter `$1`.
 */
export async function readCatalog(database: Pick<Database, 'rows'>): Promise<Catalog> {
  return {
    relations: await database.rows<Relation>(RELATIONS, [SCHEMAS]),
    functions: await database.rows<DatabaseFunction>(FUNCTIONS, [SCHEMAS]),
    references: await database.rows<Reference>(REFERENCES, [SCHEMAS]),
  }
}
