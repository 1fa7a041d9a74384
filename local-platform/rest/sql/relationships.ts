import { qualified, type Relation, type Schemas, SERVED_SCHEMAS, type Table } from '../catalog'
import { RestError } from '../errors'
import type { Embed } from '../parse/tree'

interface Relationship {
  readonly target: Table
  /** Each pair is a column of the outer relation and the target's column that equals it. */
  readonly pairs: readonly (readonly [outer: string, target: string])[]
  readonly toOne: boolean
}

/** The one foreign key, in either direction, that an embed names: by the other table, the key's name or its column. */
export function relationshipOf(
  { tables, foreignKeys }: Schemas,
  outer: Relation,
  { relation, hint }: Embed,
): Relationship {
  const found = foreignKeys.flatMap((key) =>
    (['outward', 'inward'] as const).flatMap((direction): Relationship[] => {
      const outward = direction === 'outward'
      const [near, far] = outward ? [key.from, key.to] : [key.to, key.from]
      const target = near === qualified(outer) && tables.find((table) => qualified(table) === far)
      if (!target || !SERVED_SCHEMAS.includes(target.schema)) return []
      const keyNames = [key.name, ...(key.columns.length === 1 ? key.columns : [])]
      // A table that points at itself: its name means the children, the column the parent.
      const byTable = target.name === relation && !(outward && near === far)
      if (!(byTable || (outward && keyNames.includes(relation))) || (hint && !keyNames.includes(hint))) return []
      const [own, other] = outward ? [key.columns, key.referenced] : [key.referenced, key.columns]
      return [{ target, pairs: own.map((column, at) => [column, other[at] ?? '']), toOne: outward || key.unique }]
    }),
  )
  const [relationship, another] = found
  const between = `'${outer.name}' and '${relation}'`
  if (!relationship)
    throw new RestError('PGRST200', `Could not find a relationship between ${between} in the schema cache`)
  if (another)
    throw new RestError('PGRST201', `Could not embed because more than one relationship was found for ${between}`)
  return relationship
}
