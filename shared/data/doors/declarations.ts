import type { AnyRow, FunctionArguments } from '../rest/client'

/** Never set. It only tells the doors the types of a declaration's rows, arguments and result. */
declare const types: unique symbol

export type TableType = 'entity' | 'detail' | 'ledger' | 'reference' | 'system' | 'restricted' | 'deprecated'
export type DatabaseRole = 'anon' | 'authenticated' | 'service_role'

/** How a row belongs to an organization. Under `none` and `column` an insert fills in nothing. */
type OrganizationRule =
  | { readonly rule: 'binding' | 'none' | 'column' }
  | { readonly rule: 'parent'; readonly parent: string; readonly via: string }

/** A table or view that doors may open. `Row` is a stored row, `NewRow` what an insert names. */
export interface TableDoor<Row = AnyRow, NewRow = Partial<Row>> {
  readonly schema: string
  readonly name: string
  /** `table`, or another kind of relation such as `view`, which is only read. */
  readonly kind: string
  readonly type: TableType | null
  /** Empty for a relation without a key of its own, whose rows are addressed by their `id`. */
  readonly pk: readonly string[]
  readonly org: OrganizationRule
  /** It has an integer `version`, which guards every write of one row. */
  readonly versioned: boolean
  /** It has `deleted_at`. */
  readonly softDelete: boolean
  readonly archive: 'archived_at' | 'is_archived' | null
  readonly readOnly: boolean
  readonly deletesRefused: boolean
  readonly readOnlyColumns: readonly string[]
  readonly listScope: 'mine' | 'organization' | null
  readonly realtime: boolean
  /** It has `created_by`, which a person's insert fills. */
  readonly createdBy: boolean
  /** False: only signed-in people read it. */
  readonly anonRead?: boolean
  /** The columns that a visitor's grant covers, where it is given column by column. */
  readonly anonColumns?: readonly string[]
  /** The same for a signed-in person. */
  readonly readColumns?: readonly string[]
  /** The columns that hold no secret. */
  readonly openColumns?: readonly string[]
  readonly [types]?: { readonly row: Row; readonly newRow: NewRow }
}

/** A database function that doors may call. */
export interface FunctionDoor<Arguments = FunctionArguments, Result = unknown> {
  readonly schema: string
  readonly name: string
  readonly roles: readonly DatabaseRole[]
  readonly registered: boolean
  /** It returns a set of rows, which the REST service may cut off. */
  readonly returnsSet?: boolean
  /** It is never sent as a read. */
  readonly mayWrite?: boolean
  /** The argument of a creating function that gets the active organization when the caller names none. */
  readonly organizationArg?: string
  readonly [types]?: { readonly args: Arguments; readonly answer: Result }
}

/** A declaration whose row types do not matter, as the doors' rules take it. */
export type AnyTable = TableDoor<unknown, unknown>
export type AnyFunction = FunctionDoor<unknown>

export const qualified = ({ schema, name }: { readonly schema: string; readonly name: string }) => `${schema}.${name}`

/** Every refusal and database error of a door begins with this. */
export const doorName = (operation: string, declaration: AnyTable | AnyFunction) =>
  `${operation} ${qualified(declaration)}`

/** A declaration made on the spot. It refuses nobody: the database decides. */
export const functionDoorOf = (schema: string, name: string): FunctionDoor => ({
  schema,
  name,
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
})
