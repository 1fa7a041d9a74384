import { qualified, type Routine, type Schemas } from '../catalog'
import { RestError, unknownFunction } from '../errors'
import type { Query } from '../parse/tree'
import { rowsSql, type Wanted } from './plan'
import { identifier, type Statement, tableName } from './statement'

/** A POST's arguments are JSON, those of a GET are texts that the database reads. */
export type Arguments =
  | { readonly from: 'body'; readonly names: readonly string[]; readonly json: string }
  | { readonly from: 'address'; readonly names: readonly string[]; readonly texts: URLSearchParams }

/** The function of that name which knows every argument given and is given every one it needs. */
export function routineOf({ routines }: Schemas, name: string, given: readonly string[]): Routine {
  const [routine, another] = routines.filter(
    (candidate) =>
      qualified(candidate) === name &&
      given.every((argument) => candidate.parameters.some((parameter) => parameter.name === argument)) &&
      candidate.parameters.slice(0, candidate.required).every((parameter) => given.includes(parameter.name)),
  )
  if (!routine) throw unknownFunction(name, given)
  if (another)
    throw new RestError('PGRST203', `Could not choose the best candidate function between the forms of ${name}`)
  return routine
}

function calledSql(statement: Statement, routine: Routine, given: Arguments): string {
  const parameters = routine.parameters.filter(({ name }) => given.names.includes(name))
  const passed = parameters.map(({ name, type }) => {
    const value =
      given.from === 'body' ? `given.${identifier(name)}` : statement.value(given.texts.get(name) ?? '', type)
    return `${identifier(name)} := ${value}`
  })
  const call = `${tableName(routine)}(${passed}) result`
  if (given.from === 'address' || parameters.length === 0) return call
  const record = parameters.map(({ name, type }) => `${identifier(name)} ${type}`)
  return `json_to_record(${statement.value(given.json, 'json')}) given (${record}), ${call}`
}

export function callSql(
  statement: Statement,
  routine: Routine,
  given: Arguments,
  query: Query,
  wanted: Wanted,
): string {
  const called = calledSql(statement, routine, given)
  const rowType = statement.schemas.tables.find((table) => qualified(table) === routine.rowType)
  const hasRows = rowType !== undefined || routine.columns.length > 0
  if (!hasRows && !routine.returnsSet) {
    const body = routine.returnType === 'void' ? 'null' : `coalesce(to_json(result)::text, 'null')`
    return `select ${body} as body, 1 as rows, ${wanted.count ? 1 : 'null'} as total from ${called}`
  }
  // A set of plain values is a relation with one column, named as the function is.
  const columns = hasRows ? routine.columns : [{ name: routine.name, type: routine.returnType }]
  const relation = rowType ?? { ...routine, columns }
  const names = relation.columns.map(({ name }) => identifier(name))
  return rowsSql(
    statement,
    query,
    { ...wanted, single: wanted.single || !routine.returnsSet },
    {
      relation,
      // Materialized, so that counting does not run the function a second time.
      before: `with called (${names}) as materialized (select result.* from ${called})`,
      from: 'called',
      element: hasRows ? undefined : `page.${names}`,
    },
  )
}
