import type { DataPort } from '@quendal/data/entity'
import { failure, success } from '@quendal/data/results'
import { noSuchSource } from '../refusals'
import { columnsOfDeclaredTable } from './columns'
import type { TableToMake } from './declaration'

/** Answers for tables that are made with their first row. Until then they are empty. */
export function createFreshTablesPort(tables: readonly TableToMake[]): DataPort {
  const byAlias = new Map(tables.map(({ alias, table }) => [alias, table]))

  async function ofTable<Answer>(alias: string, answer: (table: TableToMake['table']) => Answer) {
    const table = byAlias.get(alias)
    return table ? answer(table) : noSuchSource(alias)
  }
  // The host makes the table before it writes, so nobody gets here but by a fault.
  const refuseWrite = (alias: string) =>
    ofTable(alias, ({ name }) =>
      failure({ code: 'not_supported', message: `${name} is not made yet, so nothing was saved.` }),
    )

  return {
    sources: async () =>
      success(
        [...byAlias].map(([alias, { name }]) => ({
          alias,
          label: name,
          kind: 'table' as const,
          canCreate: true,
          canUpdate: true,
        })),
      ),
    columns: (alias) => ofTable(alias, (table) => success(columnsOfDeclaredTable(table))),
    list: (alias) => ofTable(alias, () => success({ rows: [], total: 0, cursor: null })),
    get: (alias) => ofTable(alias, () => success(null)),
    create: refuseWrite,
    update: refuseWrite,
    archive: refuseWrite,
    restore: refuseWrite,
    aggregate: (alias) =>
      ofTable(alias, ({ name }) =>
        failure({
          code: 'not_supported',
          message: `${name} is not made yet, so it has no totals.`,
          hint: 'They appear after the first save.',
        }),
      ),
    subscribe: () => () => {},
  }
}
