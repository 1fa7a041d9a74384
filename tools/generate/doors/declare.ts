/*
 * Turns what the catalog says into the declarations that `doorFiles` writes out. Facts about a
 * table come from its column names and grants, and those in `TABLE_FACTS` are laid over them.
 * Functions arrive grouped by qualified name and leave as one door for each group.
 */
import { type FunctionDoor, qualified, type TableDoor } from '@quendal/data/doors/declarations'
import { isSecretColumn } from '@quendal/data/doors/rules/secret-columns'
import type { Column, DatabaseFunction, Relation } from './catalog'
import { TABLE_FACTS, UNREGISTERED_FUNCTIONS } from './hosted-facts'

export function tableDoorOf(relation: Relation): TableDoor {
  const { schema, name, kind, key, columns, broadcasts } = relation
  const has = (column: string) => columns.some(({ name }) => name === column)
  /** The columns that pass, when some do and some do not. */
  function only(passes: (column: Column) => boolean): string[] | undefined {
    const names = columns.filter(passes).map(({ name }) => name)
    // None and all both give undefined. For visitors `anonRead` tells the two apart. In
    // `custom.links` they read two of six columns, so the list is a and b.
    return names.length > 0 && names.length < columns.length ? names : undefined
  }
  // The order matters: `TABLE_FACTS` is spread last, so its values replace the derived ones. Of
  // two archive columns, `archived_at` wins.
  return {
    schema,
    name,
    kind,
    type: null,
    pk: key,
    org: { rule: !has('organization_id') ? 'none' : kind === 'table' ? 'binding' : 'column' },
    versioned: has('version'),
    softDelete: has('deleted_at'),
    archive: (['archived_at', 'is_archived'] as const).find(has) ?? null,
    readOnly: false,
    deletesRefused: false,
    readOnlyColumns: only((column) => !column.personUpdates) ?? [],
    listScope: null,
    realtime: broadcasts,
    createdBy: has('created_by'),
    anonRead: columns.some((column) => column.visitorReads),
    anonColumns: only((column) => column.visitorReads),
    readColumns: only((column) => column.personReads),
    openColumns: only((column) => !isSecretColumn(qualified(relation), column.name)),
    ...TABLE_FACTS[qualified(relation)],
  }
}

export function functionDoorOfOverloads(overloads: readonly [DatabaseFunction, ...DatabaseFunction[]]): FunctionDoor {
  const [{ schema, name }] = overloads
  const returnsSet = overloads.some((overload) => overload.returnsSet)
  // A flag that would be false becomes undefined, and the written declaration then leaves it out.
  // The roles of all overloads are joined and sorted, so their order does not depend on that of
  // the overloads.
  return {
    schema,
    name,
    roles: [...new Set(overloads.flatMap(({ roles }) => roles))].sort(),
    registered: !UNREGISTERED_FUNCTIONS.has(`${schema}.${name}`),
    returnsSet: returnsSet || undefined,
    // Only a set is marked, whose reader might run it again in pages. For every function, ask `doorWrites`.
    mayWrite: (returnsSet && overloads.some(({ writes }) => writes)) || undefined,
  }
}
