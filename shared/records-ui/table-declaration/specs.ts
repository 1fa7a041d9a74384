import type { Stored } from '@quendal/data/stored-values'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { FieldSpec } from '@quendal/records'
import { tableSlug } from './slug'

export interface FieldDeclaration {
  readonly key: string
  readonly label?: string
  /** What the store keeps, or the kind that people choose: `text`, `select`, `currency`. */
  readonly type?: string
  readonly sort?: number
  readonly required?: boolean
  readonly multi?: boolean
  readonly config?: Stored
  readonly options?: readonly unknown[]
  /** The table that a relation points at. */
  readonly relationTarget?: string
  /** The currency of an amount. */
  readonly unit?: string
  readonly kind?: string
  /** The record types that a link to a platform item may name. */
  readonly allowedTypes?: readonly string[]
  readonly unique?: boolean
  /** The table that holds the choices. */
  readonly optionsTableId?: string
  /** Wins over all of the above. */
  readonly declaration?: Stored
}

export interface TableDeclaration {
  readonly name: string
  readonly slug?: string
  readonly fields?: readonly FieldDeclaration[]
  /** The key of the field that names a row. */
  readonly titleField?: string
  readonly labelSingular?: string
  readonly labelPlural?: string
  readonly description?: string
  readonly origin?: string
  readonly unsorted?: boolean
  readonly platformOwned?: boolean
  readonly keptFor?: string
  readonly kind?: string
  /** The table whose drafts this one holds. */
  readonly draftsFor?: string
  readonly draftsStamp?: string
  /** The application's own table that this one serves. */
  readonly typedTable?: string
  readonly codeDepends?: boolean
  readonly sensitivity?: unknown
  readonly homeId?: string
  readonly rowDefaults?: unknown
  readonly membersReach?: unknown
}

export const DEFAULT_FIELDS: readonly FieldDeclaration[] = [
  { key: 'title', label: 'Title', type: 'text', sort: 10, required: false },
]

function typeOf({ type, config }: FieldDeclaration): string {
  const word = (type || 'text').toLowerCase()
  return ['text', 'string'].includes(word) && config?.multiline === true ? 'long_text' : word
}

export function fieldSpecOf(field: FieldDeclaration): FieldSpec {
  const { key, label, sort = 100, required = false, multi = false, config, options, unit, kind } = field
  return {
    ...withoutUndefined({
      key,
      label,
      sort,
      required,
      multi,
      type: typeOf(field),
      config,
      options,
      relation_target: field.relationTarget,
      unit,
      kind,
      allowed_types: field.allowedTypes,
    }),
    ...(field.unique && { rules: [{ kind: 'unique' }] }),
    ...(field.optionsTableId && { config: { ...config, options_table_id: field.optionsTableId } }),
    ...field.declaration,
  }
}

const RETENTION_DAYS = 365

export function tableSpecOf(
  table: TableDeclaration,
  fields: readonly FieldDeclaration[] = table.fields?.length ? table.fields : DEFAULT_FIELDS,
  slug = table.slug || tableSlug(table.name),
): Stored {
  const { name, typedTable } = table
  const title_field = table.titleField ?? fields[0]?.key
  return withoutUndefined({
    name,
    slug,
    type: 'entity',
    label_singular: table.labelSingular ?? name,
    label_plural: table.labelPlural ?? name,
    display: 'list',
    weight: 'light',
    ordered: false,
    row_order: 'manual',
    title_field,
    description: table.description?.trim() || undefined,
    origin: table.origin,
    retention_days: RETENTION_DAYS,
    agent_writable: true,
    default_sort: table.unsorted ? [] : [{ field: title_field, direction: 'asc' }],
    kept_by_the_app: table.platformOwned,
    kept_for: table.keptFor,
    kind: table.kind,
    drafts_for: table.draftsFor,
    drafts_stamp: table.draftsStamp,
    app_table: typedTable,
    code_depends: (typedTable && table.codeDepends) || undefined,
  })
}
