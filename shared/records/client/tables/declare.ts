import { recordOf, type Stored, textOr } from '@quendal/data/stored-values'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { ClientCore } from '../core'
import type { OfTable } from '../inputs'

/** A field as it is declared: `key`, `label`, `type` and the settings of its kind. */
export type FieldSpec = Stored

/** The declaration as the store expects it, with trimmed names and the type in lower case. */
export function fieldDeclarationOf(spec: FieldSpec): FieldSpec {
  const { allow_other, ...declared } = spec
  return withoutUndefined({
    ...declared,
    key: textOr(spec.key, undefined)?.trim(),
    label: textOr(spec.label, undefined)?.trim(),
    type: textOr(spec.type, '').trim().toLowerCase() || 'text',
    ...(allow_other !== undefined && { config: { ...recordOf(spec.config), allow_other } }),
  })
}

interface DeclaredTable extends OfTable {
  readonly home_id: string | null
}

export const tableCreate = (
  core: ClientCore,
  table: { readonly spec: Stored; readonly fields: readonly FieldSpec[] },
) =>
  core.ask<DeclaredTable>(
    'table_create',
    { p_spec: table.spec, p_fields: table.fields.map(fieldDeclarationOf) },
    'tableCreate',
  )

interface EnsuredTable extends DeclaredTable {
  readonly created: boolean
  /** Fields that the table has with another type than the declared one. They are left as they are. */
  readonly drift: readonly { readonly key: string; readonly declared: string; readonly found: string }[]
}

/** Makes the table of that slug, or adds the fields that it lacks. */
export const tableEnsure = (
  core: ClientCore,
  { spec }: { readonly spec: Stored & { readonly fields?: readonly FieldSpec[] } },
) =>
  core.ask<EnsuredTable>(
    'table_ensure',
    { p_spec: { ...spec, fields: (spec.fields ?? []).map(fieldDeclarationOf) } },
    'tableEnsure',
  )

/** Returns the field's id. */
export const fieldDeclare = (core: ClientCore, { table_id, spec }: OfTable & { readonly spec: FieldSpec }) =>
  core.ask<string>('field_declare', { p_table_id: table_id, p_spec: fieldDeclarationOf(spec) }, 'fieldDeclare')

export const fieldDeclareMany = (core: ClientCore, input: OfTable & { readonly specs: readonly FieldSpec[] }) =>
  core.ask<string[]>(
    'field_declare_many',
    { p_table_id: input.table_id, p_specs: input.specs.map(fieldDeclarationOf) },
    'fieldDeclareMany',
  )

/** In the patch, `options` is the whole list of choices and `options_add` adds to it. */
export const fieldUpdate = (core: ClientCore, input: { readonly field_id: string; readonly patch: Stored }) =>
  core.ask('field_update', { p_field_id: input.field_id, p_patch: input.patch }, 'fieldUpdate')
