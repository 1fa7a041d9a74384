import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, filterValueOf, hasAccessor } from '@quendal/data-table/rules/columns/read-column'
import {
  columnSearchTexts,
  LEAST_IDENTIFIER,
  readySearchText,
  type SearchText,
  searchableTexts,
  showsPlainTexts,
} from '@quendal/data-table/rules/filters/cell-texts'
import { ownValue } from '@quendal/kit/own-value'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { type FieldRole, type FieldRoles, fieldRole } from './field-role'
import { isNumberOrDate } from './shown-letters'

export interface SearchScope {
  readonly id: string
  readonly label: string
  /** Keys of the fields that are searched. */
  readonly fields?: readonly string[]
}

const ALL_FIELDS = 'all'
const ROLE_SCOPES: readonly SearchScope[] = [
  { id: 'id', label: 'ID' },
  { id: 'name', label: 'Name' },
  { id: 'description', label: 'Description' },
]

const roleOf = (key: string, roles: FieldRoles | undefined): FieldRole => ownValue(roles ?? {}, key) ?? fieldRole(key)

const isSearchable = <Row>(column: TableColumn<Row>) => hasAccessor(column) || column.filterValue !== undefined

/** The rows of one table hold the same members. */
const SAMPLE_SIZE = 200

const memberKeys = (rows: readonly unknown[]): ReadonlySet<string> =>
  new Set(rows.slice(0, SAMPLE_SIZE).flatMap((row) => (isPlainRecord(row) ? Object.keys(row) : [])))

/** What the search field offers: the scopes under which there is something to find. */
export function searchScopes<Row>(
  rows: readonly Row[],
  columns: readonly TableColumn<Row>[],
  roles?: FieldRoles,
  hostScopes: readonly SearchScope[] = [],
): readonly SearchScope[] {
  const keys = [...columns.filter(isSearchable).map(columnId), ...memberKeys(rows)]
  const found = new Set<string>(keys.map((key) => roleOf(key, roles)))
  const scopes = [{ id: ALL_FIELDS, label: 'All' }, ...ROLE_SCOPES.filter(({ id }) => found.has(id))]
  for (const scope of hostScopes) {
    if (scope.fields?.length && !scopes.some(({ id }) => id === scope.id)) scopes.push(scope)
  }
  return scopes
}

/** A place in a row where the search looks. */
export interface SearchField<Row> {
  readonly key: string
  readonly role: FieldRole
  read(row: Row): unknown
  textsOf(value: unknown): readonly SearchText[]
  /** Most values are short texts and numbers that are searched as they are stored, which is far quicker. */
  storedText?(value: unknown): string | undefined
}

export interface FieldChoice {
  readonly scope?: string
  readonly scopes?: readonly SearchScope[]
  readonly roles?: FieldRoles
  /** Ids of the columns whose numbers and dates are also searched as they are shown. All when absent. */
  readonly shown?: ReadonlySet<string>
}

/** How the column's values are searched. Numbers and dates may be left as they are stored. */
function textReader<Row>(
  column: TableColumn<Row>,
  isAsShown: boolean,
): Pick<SearchField<Row>, 'textsOf' | 'storedText'> {
  const textsOf = columnSearchTexts(column)
  const isPlain = showsPlainTexts(column)
  const isStored = (value: unknown) => !isAsShown && isNumberOrDate(value)
  return {
    textsOf: (value) => (isStored(value) ? [readySearchText(String(value))] : textsOf(value)),
    storedText(value) {
      const text = isStored(value) ? String(value) : isPlain && typeof value === 'string' ? value.trim() : undefined
      return text !== undefined && text.length < LEAST_IDENTIFIER ? text : undefined
    },
  }
}

/**
 * The fields of the scope. Beside the columns these are members of the rows that no column shows, but only ids, names and
 * descriptions: a row that is found by anything else that nobody sees would look like a mistake.
 */
export function searchFields<Row>(
  rows: readonly Row[],
  columns: readonly TableColumn<Row>[],
  { scope = ALL_FIELDS, scopes = [], roles, shown: asShown }: FieldChoice,
): readonly SearchField<Row>[] {
  const named = scopes.find(({ id }) => id === scope)?.fields
  const isInScope = ({ key, role }: SearchField<Row>) =>
    scope === ALL_FIELDS || (named ? named.includes(key) : role === scope)

  const searched = columns.filter(isSearchable)
  const ofColumns = searched.map((column): SearchField<Row> => {
    const key = columnId(column)
    return {
      key,
      role: roleOf(key, roles),
      read: (row) => filterValueOf(row, column),
      ...textReader(column, asShown?.has(key) ?? true),
    }
  })
  const shown = new Set(searched.flatMap((column) => [columnId(column), column.accessorKey]))
  const ofMembers = [...memberKeys(rows)].flatMap((key): SearchField<Row> | readonly [] => {
    const role = roleOf(key, roles)
    if (shown.has(key) || (role === 'other' && !named?.includes(key))) return []
    return {
      key,
      role,
      read: (row) => ownValue(row as Readonly<Record<string, unknown>>, key),
      textsOf: (value) => searchableTexts(value).map(readySearchText),
    }
  })
  return [...ofColumns, ...ofMembers].filter(isInScope)
}
