/*
 * Lets a kind be written under other names, for its fields and for its slug.
 * applyDiscriminatorAliases renames the fields of one value, while expandDiscriminatorAliases
 * multiplies definitions so that each other slug has one of its own. Both take field names from
 * the same table, so the schemas offer the names that the renaming understands. Copies made for
 * another slug hand their envelopes to the legacy bridge under the definition's own kind.
 */
import { ownValue } from '@quendal/kit/own-value'
import type { IrEnvelope } from './envelope'
import type { ToLegacyServerData } from './legacy-bridge'
import { setOwnMember } from './parser/own-member'
import type { KindField, KindFields, KindSchema } from './schema/kind-schema'

/** The names that models also use for a kind's fields, in the order in which they are looked for. */
const DISCRIMINATOR_FIELD_ALIASES: Readonly<Record<string, readonly (readonly [alias: string, own: string])[]>> = {
  checklist_item: [
    ['done', 'checked'],
    ['completed', 'checked'],
    ['text', 'title'],
    ['label', 'title'],
    ['name', 'title'],
  ],
}

/** A slug that means something else. */
const NO_ALIAS = 'platform_record'

/** A copy of the value with the kind's own field names. */
export function applyDiscriminatorAliases<Value extends Readonly<Record<string, unknown>>>(
  value: Value,
  kind: string,
): Value {
  const aliases = ownValue(DISCRIMINATOR_FIELD_ALIASES, kind)
  if (!aliases) return value
  const renamed: Record<string, unknown> = { ...value }
  // The first name found wins and an own field beats them all, but each alias is removed either
  // way. For a checklist_item, done: true, label: 'Milk' and name: 'Eggs' become checked: true and
  // title: 'Milk'.
  for (const [alias, own] of aliases) {
    const given = ownValue(renamed, alias)
    if (given !== undefined && ownValue(renamed, own) === undefined) setOwnMember(renamed, own, given)
    delete renamed[alias]
  }
  return renamed as Value
}

interface AliasedDefinition {
  readonly kind: string
  readonly schema?: KindSchema | null | undefined
  readonly discriminatorAliases?: readonly string[] | undefined
  readonly toLegacyServerData?: ToLegacyServerData | null | undefined
}

/** The definitions, and behind each a copy for every other name of its kind. */
export function expandDiscriminatorAliases<Definition extends AliasedDefinition>(
  definitions: readonly Definition[],
): Definition[] {
  // Kinds left without an alias get no entry, so an empty map means there is nothing to expand.
  const aliasesOf = new Map(
    definitions.flatMap(({ kind, discriminatorAliases = [] }) => {
      const aliases = discriminatorAliases.filter((alias) => alias !== NO_ALIAS)
      return aliases.length > 0 ? [[kind, aliases]] : []
    }),
  )
  if (aliasesOf.size === 0) return [...definitions]

  const schemaFor = ({ schema }: Definition, kind: string) =>
    schema && { schema: aliasedSchema(schema, kind, aliasesOf) }
  return definitions.flatMap((definition) => {
    // Copies do not carry discriminatorAliases, so expanding the result again makes no copies of
    // copies.
    const { discriminatorAliases: _aliases, toLegacyServerData, ...shared } = definition
    const copies = (aliasesOf.get(definition.kind) ?? []).map((alias) => ({
      ...shared,
      kind: alias,
      ...schemaFor(definition, alias),
      ...(toLegacyServerData && {
        toLegacyServerData: (envelope: IrEnvelope) => toLegacyServerData(envelopeAs(envelope, definition.kind)),
      }),
    }))
    return [{ ...definition, ...schemaFor(definition, definition.kind) }, ...(copies as unknown as Definition[])]
  })
}

type AliasesByKind = ReadonlyMap<string, readonly string[]>

function aliasedSchema(schema: KindSchema, kind: string, aliasesOf: AliasesByKind): KindSchema {
  const fields = new Map(Object.entries(aliasedFields(schema.fields, aliasesOf)))
  for (const [alias, own] of ownValue(DISCRIMINATOR_FIELD_ALIASES, kind) ?? []) {
    // A field that may come under another name cannot be required under its own, so required is
    // dropped. A boolean checked gives a boolean done and completed; any other type gives a
    // string. A field that already has the alias's name stays as it is.
    const field = fields.get(own)
    if (!field || fields.has(alias)) continue
    const { required: _, ...optional } = field
    fields.set(own, optional as KindField)
    fields.set(alias, { type: field.type === 'boolean' ? 'boolean' : 'string' })
  }
  return { ...schema, kind, fields: Object.fromEntries(fields) }
}

function aliasedFields(fields: KindFields, aliasesOf: AliasesByKind): KindFields {
  return Object.fromEntries(
    Object.entries(fields).map(([name, field]): [string, KindField] => {
      if (field.type === 'inline_object') return [name, { ...field, fields: aliasedFields(field.fields, aliasesOf) }]
      if (field.type !== 'array') return [name, field]
      // Where a list takes kind a, and a is also called b, it now takes both. The set drops a name
      // that was listed already.
      const itemKinds = field.itemKinds.flatMap((kind) => [kind, ...(aliasesOf.get(kind) ?? [])])
      return [name, { ...field, itemKinds: [...new Set(itemKinds)] }]
    }),
  )
}

/**
 * Held weakly, so the copies can go when their envelope does.
 */
const renamedEnvelopes = new WeakMap<IrEnvelope, Map<string, IrEnvelope>>()

/** The same copy each time, since bridges remember envelopes by identity. */
function envelopeAs(envelope: IrEnvelope, kind: string): IrEnvelope {
  const copies = renamedEnvelopes.get(envelope) ?? new Map<string, IrEnvelope>()
  renamedEnvelopes.set(envelope, copies)
  // A shallow copy that differs in the root's kind. It is made once, so members set on the
  // envelope later do not reach it.
  const copy = copies.get(kind) ?? { ...envelope, root: { ...envelope.root, kind } }
  copies.set(kind, copy)
  return copy
}
