// A table that an applet needs and that nobody has made yet, as its author has written it down.
import type { AppletSource, NewTableSource } from '@quendal/applets/contract'
import { filledOr, oneOf, recordOf, recordsOf, type Stored, textOr, textsOf } from '@quendal/data/stored-values'
import { FIELD_KIND_CATALOGUE } from '@quendal/records/field-kinds/stored-kinds'

export interface DeclaredField {
  readonly key: string
  readonly label: string
  readonly type: string
  readonly required?: boolean
  readonly multi: boolean
  readonly unit?: string
  readonly options: readonly string[]
  /** For a link: another source of the applet, or a table. */
  readonly links: { readonly alias?: string; readonly tableId?: string; readonly entities: readonly string[] }
}

export interface DeclaredTable {
  readonly name: string
  readonly labelSingular?: string
  /** The key of the field that names a row. */
  readonly titleField?: string
  readonly fields: readonly DeclaredField[]
  /** Undefined for none. A list in any sound declaration. */
  readonly rows?: unknown
}

/** What a field may be declared as. */
export const FIELD_TYPES: readonly string[] = ['date', ...FIELD_KIND_CATALOGUE.keys()]

export const isChoice = ({ type }: Pick<DeclaredField, 'type'>) => type === 'select' || type === 'multi_select'

function fieldOf(stored: Stored): DeclaredField {
  const { alias, table_id, entities } = recordOf(stored.links_to)
  const required = oneOf([true, false], stored.required)
  const [unit, farAlias, tableId] = [stored.unit, alias, table_id].map((value) => filledOr(value, undefined))
  return {
    key: textOr(stored.key, ''),
    label: textOr(stored.label, ''),
    type: textOr(stored.type, ''),
    ...(required !== undefined && { required }),
    multi: stored.multi === true,
    ...(unit !== undefined && { unit }),
    options: textsOf(stored.options).filter((option) => option.trim()),
    links: {
      ...(farAlias !== undefined && { alias: farAlias }),
      ...(tableId !== undefined && { tableId }),
      entities: textsOf(entities),
    },
  }
}

export function readDeclaredTable(declared: Stored): DeclaredTable {
  const { rows } = declared
  const [labelSingular, titleField] = [declared.label_singular, declared.title_field].map((value) =>
    filledOr(value, undefined),
  )
  return {
    name: textOr(declared.name, '').trim(),
    ...(labelSingular !== undefined && { labelSingular }),
    ...(titleField !== undefined && { titleField }),
    fields: recordsOf(declared.fields).map(fieldOf),
    ...(rows !== undefined && rows !== null && { rows }),
  }
}

export const titleFieldOf = ({ titleField, fields }: Pick<DeclaredTable, 'titleField' | 'fields'>) =>
  titleField ?? fields[0]?.key

export const isNewTable = (source: AppletSource): source is NewTableSource => 'new_table' in source

export interface TableToMake {
  readonly alias: string
  readonly table: DeclaredTable
}

export const tablesToMake = (sources: readonly AppletSource[]): TableToMake[] =>
  sources.filter(isNewTable).map(({ alias, new_table }) => ({ alias, table: readDeclaredTable(new_table) }))

/** Each table after those that its links lead to; nothing when they lead in a circle. */
export function makingOrder(tables: readonly TableToMake[]): TableToMake[] | undefined {
  const waiting = [...tables]
  const ordered: TableToMake[] = []
  while (waiting.length > 0) {
    const isReady = ({ alias, table }: TableToMake) =>
      table.fields.every(
        ({ type, links }) =>
          type !== 'relation' || links.alias === alias || !waiting.some((one) => one.alias === links.alias),
      )
    const next = waiting.findIndex(isReady)
    if (next === -1) return undefined
    ordered.push(...waiting.splice(next, 1))
  }
  return ordered
}
