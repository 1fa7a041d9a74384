/*
 * Creates, changes, archives and restores scope types, scopes and fields, and writes single
 * values. Types and scopes run through `sluggedWrite`, which settles the slug before any call, and
 * then through `writeRow`, which insists on a saved row in the response. Fields use `writeRow`
 * too, but are then read again through the `fields` function handed in by the client. A value
 * write has a response format of its own, so `writeValue` unwraps it and translates its error
 * codes.
 */
import { failure, mapData, success } from '@quendal/data/results'
import { filledOr, numberOr, recordOf, type Stored, textOr } from '@quendal/data/stored-values'
import type { RecordCode, RecordsResult } from '@quendal/data/types'
import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { DoorCall } from '../../doors'
import type { ScopeField } from '../field'
import { type Scope, type ScopeType, scopeOf, scopeTypeOf } from '../scope'
import { scopeFieldSpecOf, type ValueToWrite, valueWriteOf } from '../writes'
import { checkedSlug } from './slug'

type Result<Data> = Promise<RecordsResult<Data>>

/**
 * Used for new fields only. The policy is stated outright because `scopeFieldOf` reads a field
 * without one as `include`, not as `on_request`.
 */
const FIELD_DEFAULTS: Partial<ScopeField> = {
  kind: 'string',
  description: '',
  context_policy: 'on_request',
  sensitivity: 'internal',
  tags: [],
}

/** The response to a value write has error codes of its own. These are the record codes that they stand for. */
const VALUE_WRITE_CODES: Record<string, RecordCode> = {
  forbidden: 'door',
  not_found: 'not_found',
  invalid_value: 'refused_by_rule',
  invalid_payload: 'invalid_argument',
  conflict: 'stale_write',
}

/**
 * For a call that succeeded without showing the saved row. The write may have taken effect, so the
 * message asks the user to look before changing anything again.
 */
const missingRow = (door: string) =>
  failure({
    code: 'internal',
    message: 'We could not check what was saved. Look at it again before you change it.',
    diagnostic: `@quendal/records/scopes: ${door} returned no row.`,
  })

/**
 * Maps the client's names to those of the door, where `max_assignments_per_entity` is called
 * `max_assignments`. Properties that are not given stay undefined here and are removed in
 * `writeRow`. The slug is added later, once it has been checked.
 */
const typeSpecOf = (type: Partial<ScopeType>) => ({
  label_singular: type.label_singular,
  label_plural: type.label_plural,
  icon: type.icon,
  description: type.description,
  sort_order: type.sort_order,
  max_assignments: type.max_assignments_per_entity,
  color: type.color,
})

const scopeSpecOf = ({ name, description, settings, sort_order }: Partial<Scope>) => ({
  name,
  description,
  settings,
  sort_order,
})

/** A change that names no slug leaves it as it is. */
const changedSlug = (asked: string | null | undefined, words: string) =>
  asked === undefined ? success(undefined) : checkedSlug(asked, words)

export function scopeWrites(call: DoorCall, fields: (scopeTypeIds: readonly string[]) => Result<ScopeField[]>) {
  async function writeRow(door: string, args: Stored, spec: Stored): Result<Stored> {
    // Removing undefined entries is what makes a change partial: `{ color: 'red' }` sends the
    // color alone. Null is kept and sent.
    const result = await call(door, { ...args, p_spec: withoutUndefined(spec) }, `scopes.${door}`)
    if (!result.ok) return result
    const row = fieldOf(result.data, 'row')
    return isRecord(row) ? success(row) : missingRow(door)
  }

  // Takes the slug as a result, not as a text, so that a malformed one is returned as the failure
  // and the door is not called. A slug that is undefined drops out of the spec.
  const sluggedWrite =
    <Row>(door: string, rowOf: (row: Stored) => Row) =>
    async (args: Stored, slug: RecordsResult<string | undefined>, spec: Stored): Result<Row> =>
      slug.ok ? mapData(await writeRow(door, args, { ...spec, slug: slug.data }), rowOf) : slug
  const writeType = sluggedWrite('context_type_write', scopeTypeOf)
  const writeScope = sluggedWrite('context_scope_write', scopeOf)

  async function writeField(
    fieldId: string | null,
    scopeTypeId: string,
    field: Partial<ScopeField>,
  ): Result<ScopeField> {
    const door = 'context_item_write'
    // A null item id asks for a new field, which needs the type. For an existing field the type is
    // not sent; it only tells where to read afterwards.
    const args = { p_item_id: fieldId, p_scope_type_id: fieldId ? null : scopeTypeId }
    const row = await writeRow(door, args, scopeFieldSpecOf(field))
    if (!row.ok) return row
    // The saved row supplies no more than the id of a new field; the field returned is the one
    // read back. `scopeTypeId` must therefore be the field's own type in an update too, or the
    // field is not found after the write.
    const read = await fields([scopeTypeId])
    if (!read.ok) return read
    const written = read.data.find(({ id }) => id === (fieldId ?? String(row.data.id)))
    return written ? success(written) : missingRow(door)
  }

  const byId = (door: string, argument: string) => async (id: string) =>
    mapData(await call(door, { [argument]: id }, `scopes.${door}`), () => ({ id }))

  return {
    createType(organizationId: string, type: Partial<ScopeType>) {
      // These defaults replace undefined, not null. An explicit null goes to the door as it is.
      const { icon = 'folder', description = '', sort_order = 0, default_variable_keys = [] } = type
      // `||` lets an empty plural fall back to the singular. Without a slug, "Café Owner" loses
      // its accent and becomes `cafe-owner`.
      const slug = checkedSlug(type.slug, type.label_plural || type.label_singular || '')
      const spec = { ...typeSpecOf({ ...type, icon, description, sort_order }), default_variable_keys }
      return writeType({ p_organization_id: organizationId, p_type_id: null }, slug, spec)
    },
    updateType(typeId: string, change: Partial<ScopeType>) {
      // The labels count only when a slug is given but null or blank, which asks for a new one
      // made from the words. A change of label alone keeps the old slug, so addresses that contain
      // it stay valid.
      const slug = changedSlug(change.slug, change.label_plural ?? change.label_singular ?? '')
      return writeType({ p_organization_id: null, p_type_id: typeId }, slug, typeSpecOf(change))
    },
    archiveType: byId('context_type_archive', 'p_type_id'),
    restoreType: byId('context_type_restore', 'p_type_id'),

    createScope(organizationId: string, typeId: string, scope: Partial<Scope>) {
      const { description = '', settings = {}, parent_scope_id } = scope
      const args = { p_organization_id: organizationId, p_scope_id: null, p_type_id: typeId }
      const spec = { ...scopeSpecOf({ ...scope, description, settings }), parent_scope_id }
      return writeScope(args, checkedSlug(scope.slug, scope.name ?? ''), spec)
    },
    updateScope(scopeId: string, change: Partial<Scope>) {
      const args = { p_organization_id: null, p_scope_id: scopeId, p_type_id: null }
      return writeScope(args, changedSlug(change.slug, change.name ?? ''), scopeSpecOf(change))
    },
    archiveScope: byId('context_scope_archive', 'p_scope_id'),
    restoreScope: byId('context_scope_restore', 'p_scope_id'),

    // Undefined entries are removed before the merge, since they would otherwise overwrite the
    // defaults.
    createField: (typeId: string, field: Partial<ScopeField>) =>
      writeField(null, typeId, { ...FIELD_DEFAULTS, ...withoutUndefined(field) }),
    // No defaults are merged here: they would replace stored settings that the change does not
    // mention.
    updateField: (fieldId: string, typeId: string, change: Partial<ScopeField>) => writeField(fieldId, typeId, change),
    archiveField: byId('context_item_archive', 'p_item_id'),
    restoreField: byId('context_item_restore', 'p_item_id'),

    async writeValue(value: ValueToWrite) {
      // The default goes into the payload and is also the fallback for the result when the
      // response names no source type.
      const { scope_id, field_id, source_type = 'ai_enriched' } = value
      const p_payload = valueWriteOf({ ...value, source_type })
      const result = await call('context_value_write', { p_payload }, 'scopes.writeValue')
      if (!result.ok) return result
      const envelope = recordOf(result.data)
      // A successful call can still carry a refused write, so the envelope is checked as well.
      // Only a literal `true` counts; a missing or unreadable envelope is a failure.
      if (envelope.ok !== true) {
        const { code, message } = recordOf(envelope.error)
        // `conflict` becomes `stale_write`, for example. A code outside the table, even an
        // inherited name such as `toString`, becomes `internal`.
        return failure({
          code: ownValue(VALUE_WRITE_CODES, textOr(code, '')) ?? 'internal',
          message: filledOr(message, 'The value was not saved.'),
        })
      }
      const saved = recordOf(envelope.data)
      return success({
        scope_id,
        field_id,
        version: numberOr(saved.version, 1),
        source_type: textOr(saved.source_type, source_type),
      })
    },

    tableProvision(table: { organization_id: string; item_id: string; scope_id: string; home_id: string | null }) {
      const args = {
        p_organization_id: table.organization_id,
        p_item_id: table.item_id,
        p_scope_id: table.scope_id,
        p_home_id: table.home_id,
      }
      return call('scope_table_provision', args, 'scopeTableProvision')
    },
  }
}
