/*
 * Turns a request into a `Plan`, which holds the SQL, its parameters and what is needed to run it,
 * but runs nothing. `planOf` checks the path, the nesting, the schema and the preferences, then
 * takes one of three ways: a function call, a read of a table or a change of its rows. The call
 * and the change first work out their names from the body or the address, and all three take
 * filters, order and page from a parsed `Query`. What does not fit is thrown as an error, so a
 * plan comes back whole or not at all.
 */
import { qualified, type Schemas, SERVED_SCHEMAS } from './catalog'
import { RestError } from './errors'
import { refuseDeepNesting } from './nesting'
import { looksLikeFilter } from './parse/filter'
import { parseNames, parseQuery, RESERVED } from './parse/query'
import type { Query } from './parse/tree'
import { type Arguments, callSql, routineOf } from './sql/call'
import { type Change, changeSql } from './sql/change'
import { rowsSql } from './sql/plan'
import { Statement, tableName } from './sql/statement'

interface RestRequest {
  readonly method: string
  /** Beneath `/rest/v1/`, decoded. */
  readonly path: string
  readonly parameters: URLSearchParams
  readonly headers: Headers
  readonly body: string
}

/** A request, ready to run. */
export interface Plan {
  readonly kind: 'read' | Change['kind']
  /**
   * Differs from `kind`, which is `read` for a function call even when the function writes.
   */
  readonly access: 'read' | 'write'
  readonly sql: string
  readonly parameters: readonly string[]
  readonly offset: number
  readonly single: boolean
  /** A write that changes more rows is taken back. */
  readonly mostAffected?: number
}

export const SINGLE_OBJECT = 'application/vnd.pgrst.object+json'

const reads = ({ method }: RestRequest) => method === 'GET' || method === 'HEAD'

/**
 * With `return=minimal, count=exact` the name `count` gives `exact`. The name becomes part of the
 * pattern as it is, so it must hold no special characters.
 */
const preference = ({ headers }: RestRequest, name: string) =>
  new RegExp(`(?:^|,)\\s*${name}=([\\w-]+)`).exec(headers.get('prefer') ?? '')?.[1]

/** What the service knows to prefer. `timezone` has no effect here. */
const PREFERENCES = [
  /^return=(?:representation|headers-only|minimal)$/,
  /^count=(?:exact|planned|estimated)$/,
  /^resolution=(?:merge|ignore)-duplicates$/,
  /^missing=(?:default|null)$/,
  /^handling=(?:strict|lenient)$/,
  /^tx=(?:commit|rollback)$/,
  /^max-affected=\d+$/,
  /^timezone=/,
]

/** Unless it is asked to be strict, the service ignores what it does not know. */
function isStrict(request: RestRequest): boolean {
  if (preference(request, 'handling') !== 'strict') return false
  const given = (request.headers.get('prefer') ?? '').split(',').map((one) => one.trim())
  // A comma at the end leaves an empty piece, which is passed over.
  const unknown = given.filter((one) => one && !PREFERENCES.some((known) => known.test(one)))
  if (unknown.length === 0) return true
  throw new RestError(
    'PGRST122',
    'Invalid preferences given with handling=strict',
    `Invalid preferences: ${unknown.join(', ')}`,
  )
}

function schemaOf(request: RestRequest): string {
  // A function called by POST counts as a write here, so its schema comes from `content-profile`.
  const schema = request.headers.get(reads(request) ? 'accept-profile' : 'content-profile') ?? 'public'
  if (SERVED_SCHEMAS.includes(schema)) return schema
  throw new RestError(
    'PGRST106',
    `Invalid schema: ${schema}`,
    null,
    `Only the following schemas are exposed: ${SERVED_SCHEMAS.join(', ')}`,
  )
}

/** The member names of each object in a body, which is one object or, where `many` may come, a list of them. */
function namesIn(body: string, many = false): string[][] {
  const invalid = new RestError('PGRST102', 'Empty or invalid json')
  let value: unknown
  try {
    value = JSON.parse(body)
  } catch {
    throw invalid
  }
  // Where `many` is false, a list is wrapped as if it were a row, and is then refused for being a
  // list.
  return (many && Array.isArray(value) ? value : [value]).map((row: unknown) => {
    if (typeof row !== 'object' || row === null || Array.isArray(row)) throw invalid
    // Sorted, so that `{"a":1,"b":2}` and `{"b":3,"a":4}` have the same names when rows are
    // compared.
    return Object.keys(row).sort()
  })
}

function changeOf(request: RestRequest): Change {
  const { method, body, parameters } = request
  if (method === 'DELETE') return { kind: 'delete' }
  if (method !== 'POST' && method !== 'PATCH') throw new RestError('PGRST117', `Unsupported HTTP method: ${method}`)
  const listed = (name: string) => (parameters.get(name) ? parseNames(parameters.get(name) ?? '') : undefined)
  // An empty list has no first row, which leaves `first` without names.
  const [first = [], ...others] = namesIn(body, method === 'POST')
  // Rows may differ when `columns` is given, because that list then decides:
  // `[{"id":1},{"id":2,"size":2}]` passes with it and fails without.
  if (!listed('columns') && others.some((names) => names.join() !== first.join())) {
    throw new RestError('PGRST102', 'All object keys must match')
  }
  const columns = listed('columns') ?? first
  if (method === 'PATCH') return { kind: 'update', json: body, columns }
  const resolution = preference(request, 'resolution')
  // An insert gets a list in any case, so a lone `{"id":1}` becomes `[{"id":1}]`.
  return {
    kind: 'insert',
    json: body.trimStart().startsWith('[') ? body : `[${body}]`,
    columns,
    defaults: preference(request, 'missing') === 'default',
    duplicates: resolution === 'merge-duplicates' ? 'merge' : resolution === 'ignore-duplicates' ? 'ignore' : undefined,
    conflictColumns: listed('on_conflict'),
  }
}

/** Splits a call into the function's arguments and the parameters that shape its rows. */
function callOf(request: RestRequest, name: string, { routines }: Schemas): [Arguments, URLSearchParams] {
  if (request.method === 'POST') {
    // A call without a body is a call without arguments.
    const json = request.body || '{}'
    return [{ from: 'body', names: namesIn(json).flat(), json }, request.parameters]
  }
  if (!reads(request)) throw new RestError('PGRST101', `Cannot use the ${request.method} method on RPC`)
  // Takes in the parameters of each routine that shares the name, since which one is meant is
  // decided later, from the argument names.
  const declared = routines.filter((routine) => qualified(routine) === name).flatMap(({ parameters }) => parameters)
  const [texts, shaping] = [new URLSearchParams(), new URLSearchParams()]
  // A declared argument stays one even if its value reads like a filter, such as `p_note=eq.x`. Of
  // the other parameters, reserved names and filters shape the rows. The rest are passed as
  // arguments too, so that an unknown one counts when the routine is looked up.
  for (const [key, text] of request.parameters) {
    const shapes =
      !declared.some((parameter) => parameter.name === key) && (RESERVED.test(key) || looksLikeFilter(text))
    ;(shapes ? shaping : texts).append(key, text)
  }
  return [{ from: 'address', names: [...texts.keys()], texts }, shaping]
}

function rangedQuery(request: RestRequest, parameters: URLSearchParams): Query {
  const query = parseQuery(parameters)
  // `0-24` gives offset 0 and limit 25, while `10-` gives offset 10 and no limit. Fifteen digits
  // still fit a JavaScript number exactly. A header of another form is ignored.
  const [, first, last] = /^(\d{1,15})-(\d{0,15})$/.exec((reads(request) && request.headers.get('range')) || '') ?? []
  if (first === undefined) return query
  if (last && Number(last) < Number(first)) throw new RestError('PGRST103', 'Requested range not satisfiable')
  // The query comes last, so a `limit` or `offset` in the address wins over the header. Its own
  // keys are absent until a parameter sets them, which lets the header's values stand otherwise.
  return { offset: Number(first), limit: last ? Number(last) - Number(first) + 1 : undefined, ...query }
}

export function planOf(request: RestRequest, schemas: Schemas): Plan {
  const [, rpc, shortName] = /^(rpc\/)?([^/]+)$/.exec(request.path) ?? []
  if (!shortName) throw new RestError('PGRST125', 'Invalid path specified in request URL')
  // Must come before the parsing below, which itself calls deeper for each nested group or embed.
  refuseDeepNesting(request.parameters, request.body)
  const name = `${schemaOf(request)}.${shortName}`
  const statement = new Statement(schemas)
  // Planned and estimated counts are exact here: the data is small.
  const count = ['exact', 'planned', 'estimated'].includes(preference(request, 'count') ?? '')
  const single = (request.headers.get('accept') ?? '').includes(SINGLE_OBJECT)
  const strict = isStrict(request)
  // The list is taken before the SQL is built, so the statement must go on filling this same
  // array.
  const common = { parameters: statement.parameters, single }
  if (rpc) {
    const [given, shaping] = callOf(request, name, schemas)
    const routine = routineOf(schemas, name, given.names)
    const query = rangedQuery(request, shaping)
    const sql = callSql(statement, routine, given, query, { count, single })
    // A function that writes gets `read` access by GET or HEAD, and PostgreSQL then refuses its
    // write.
    return {
      ...common,
      kind: 'read',
      access: routine.writes && !reads(request) ? 'write' : 'read',
      sql,
      offset: query.offset ?? 0,
    }
  }
  const table = schemas.tables.find((candidate) => qualified(candidate) === name)
  if (!table) throw new RestError('PGRST205', `Could not find the table '${name}' in the schema cache`)
  const query = rangedQuery(request, request.parameters)
  if (reads(request)) {
    const sql = rowsSql(statement, query, { count, single }, { relation: table, from: tableName(table) })
    return { ...common, kind: 'read', access: 'read', sql, offset: query.offset ?? 0 }
  }
  const change = changeOf(request)
  const sql = changeSql(statement, table, change, query, {
    count,
    single,
    rows: preference(request, 'return') === 'representation',
  })
  // The limit counts under `handling=strict` alone, and not for an insert.
  const most = strict && change.kind !== 'insert' ? preference(request, 'max-affected') : undefined
  return {
    ...common,
    kind: change.kind,
    access: 'write',
    sql,
    offset: 0,
    ...(most !== undefined && { mostAffected: Number(most) }),
  }
}
