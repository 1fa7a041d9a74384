import { isUuid } from '@quendal/kit/format/ids'
import type { Db } from '../../connection/db'
import type { AnyRow, ColumnOf, Where } from '../../rest/client'
import { sentOnce } from '../../wire/joined-reads'
import { check } from '../../wire/schema-of'
import { type AnyTable, doorName, type TableDoor } from '../declarations'
import { ensureEmbedArchive } from '../rules/archive-law'
import { byPk, type RowKey } from '../rules/by-key'
import { columnWhere } from '../rules/column-names'
import type { Ordering } from '../rules/ordering'
import { listAll } from './list'
import type { ListOptions, ReadOptions, Selected } from './options'
import { reading, readRequest } from './read-request'

function oneRow<Row>(db: Db, table: AnyTable, operation: string, where: Where, options: ReadOptions) {
  return reading<Row | null>(db, table, null, async () => {
    await ensureEmbedArchive(options.embed)
    const request = where(readRequest(db, table, operation, options))
    return check(doorName(operation, table), await sentOnce(db, request, options.signal, true))
  })
}

/** The row of this key, or null. */
export function read<Row, Column extends ColumnOf<Row> = ColumnOf<Row>, Key extends string = never>(
  db: Db,
  table: TableDoor<Row, unknown>,
  id: RowKey<NoInfer<Row>>,
  options: ReadOptions<Column, Key> = {},
): Promise<Selected<Row, Column, Key> | null> {
  return oneRow(db, table, 'read', (rows) => byPk(rows, table, id), options)
}

/** The one row that the filter names, or null. A filter that matches several fails. */
export function readOne<Row, Column extends ColumnOf<Row> = ColumnOf<Row>, Key extends string = never>(
  db: Db,
  table: TableDoor<Row, unknown>,
  where: Where<NoInfer<Row>>,
  options: ReadOptions<Column, Key> = {},
): Promise<Selected<Row, Column, Key> | null> {
  return oneRow(db, table, 'readOne', columnWhere(doorName('readOne', table), where), options)
}

/** The first of the rows that the filter names, or null. */
export async function readFirstWhere<Row, Column extends ColumnOf<Row> = ColumnOf<Row>, Key extends string = never>(
  db: Db,
  table: TableDoor<Row, unknown>,
  where: Where<NoInfer<Row>>,
  options: Omit<ListOptions<NoInfer<Row>, Column, Key>, 'limit'> = {},
): Promise<Selected<Row, Column, Key> | null> {
  const [first] = await listAll<Row, Column, Key>(db, table, where, { ...options, limit: 1 })
  return first ?? null
}

/** The row of this id or name. Among rows of one name `prefer` picks, then the lower id. */
export function readOneByKey<Row, Column extends ColumnOf<Row> = ColumnOf<Row>, Key extends string = never>(
  db: Db,
  table: TableDoor<Row, unknown>,
  key: string,
  options: ReadOptions<Column, Key> & { readonly prefer?: readonly Ordering<ColumnOf<NoInfer<Row>>>[] } = {},
): Promise<Selected<Row, Column, Key> | null> {
  const wanted = key.trim()
  const anyRows = table as TableDoor<AnyRow, unknown>
  const row = isUuid(wanted)
    ? readOne(db, anyRows, (rows) => rows.eq('id', wanted), options)
    : readFirstWhere(db, anyRows, (rows) => rows.eq('name', wanted), {
        ...options,
        orderBy: [...(options.prefer ?? []), 'id'],
      })
  return row as Promise<Selected<Row, Column, Key> | null>
}
