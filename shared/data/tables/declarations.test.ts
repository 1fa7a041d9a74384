// The declarations are read from the local platform's database. These are the facts that the hosted one has.
import { expect, test } from 'vitest'
import type { AnyFunction, AnyTable } from '../doors/declarations'
import { tableWith } from '../testing/scripted-db'
import { iam, platform, projects, recordSystemError } from '.'
import { doorWrites } from './door-list.generated'

const BINDING = { org: { rule: 'binding' } } as const
const OWNED = { ...BINDING, softDelete: true, createdBy: true } as const

// A row gives only some of the facts; those it leaves out come from `tableWith`, so a changed
// default there can fail rows that never mention it.
test.for<[AnyTable, Parameters<typeof tableWith>[0]]>([
  [platform.associations, { type: 'system', ...OWNED, listScope: 'mine' }],
  [platform.entity_types, { type: 'system', pk: ['token'], listScope: 'organization' }],
  [platform.orvek_action_ledger, { type: 'ledger', pk: ['key'], ...BINDING }],
  [iam.memberships, { type: 'system', ...OWNED, versioned: true, listScope: 'mine' }],
  [iam.organization_member, { kind: 'view', pk: [], org: { rule: 'column' } }],
  [iam.organizations, { type: 'system', archive: 'archived_at', listScope: 'organization', createdBy: true }],
  [projects.projects, { type: 'entity', ...OWNED, versioned: true, listScope: 'organization', realtime: true }],
])('table %#', ([table, facts]) => {
  // Schema and name are copied from the declaration itself, so they cannot fail here. The row is
  // spread last and therefore wins over `anonRead: false`.
  expect(table).toStrictEqual(tableWith({ schema: table.schema, name: table.name, anonRead: false, ...facts }))
})

const MEMBERS = ['authenticated', 'service_role']

// The boolean is what `doorWrites` must answer. `entity_update` and `entity_get` have equal roles
// and registration, so the declaration alone does not tell a write from a read.
test.for<[AnyFunction, object, boolean]>([
  [recordSystemError, { roles: MEMBERS, registered: true }, true],
  [platform.entity_update, { roles: MEMBERS, registered: false }, true],
  [platform.entity_get, { roles: MEMBERS, registered: false }, false],
  [platform.entity_columns, { roles: MEMBERS, registered: true }, false],
  [platform.cmt_list_admin, { roles: ['authenticated'], registered: true, returnsSet: true }, false],
  [iam.my_orgs, { roles: ['anon', ...MEMBERS], registered: true, returnsSet: true }, false],
])('function %#', ([{ schema, name, ...facts }, expected, writes]) => {
  // `toStrictEqual` compares roles in order and counts extra keys, so a row must name `returnsSet`
  // exactly when its declaration has it.
  expect(facts).toStrictEqual(expected)
  expect(doorWrites(schema, name)).toBe(writes)
})

// `iam.my_orgs` is known not to write, yet the same name under another schema counts as a write:
// the answer depends on both parts, and an unknown function is taken as writing.
test('a function that nobody declared may write', () => {
  expect(doorWrites('custom', 'my_orgs')).toBe(true)
})
