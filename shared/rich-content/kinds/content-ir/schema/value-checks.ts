import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY, kindOfValue } from '@quendal/rich-content/kind-key'
import { isScalarArrayType, type ScalarType, scalarArrayItemType } from '../field-types'
import type { KindField, KindFields, KindSchema, RecordValueType } from './kind-schema'

// Each check answers the first fault as a sentence, and nothing for a valid value. Envelopes keep these sentences, so
// their wording is part of the format.

/** The schemas that a check may need for the kinds nested in a value. */
export interface NestedSchemas {
  schemaOf(kind: string): KindSchema | null | undefined
  /** Asks for a schema that is missing, so that it may be there at the next check. */
  requestSchema?(kind: string): void
  /**
   * What earlier checks found for objects that don't change any more. Without it, a value that holds another is walked
   * again for each object around it.
   */
  readonly known?: WeakMap<object, { readonly schema: KindSchema; readonly check: ObjectCheck }>
}

export interface ObjectCheck {
  readonly error: string | null
  /** The declared fields that the object lacks, required ones too. */
  readonly optionalMissing: readonly string[]
  /** The keys that nobody declared. */
  readonly extraFields: readonly string[]
}

export type Placement = 'scalar' | 'object' | 'array'

type Members = Readonly<Record<string, unknown>>

export function validateObjectAgainstSchema(object: Members, schema: KindSchema, schemas: NestedSchemas): ObjectCheck {
  return validateObjectAsKind(object, kindOfValue(object), schema, schemas)
}

/** As above, for an object that has its kind by its place. */
export function validateObjectAsKind(
  object: Members,
  kind: string | null,
  schema: KindSchema,
  schemas: NestedSchemas,
): ObjectCheck {
  if (schema.root) {
    return refused(`Kind "${schema.kind}" has a non-object root form and cannot be a "${KIND_KEY}" object.`)
  }
  if (kind !== schema.kind) {
    return refused(`Object "${KIND_KEY}" is "${kind ?? 'missing'}", expected "${schema.kind}".`)
  }
  const known = schemas.known?.get(object)
  if (known?.schema === schema) return known.check
  const members = Object.entries(object).filter(([key]) => key !== KIND_KEY)
  const check = checkMembers(object, members, schema.fields, schema.kind, schemas)
  schemas.known?.set(object, { schema, check })
  return check
}

const refused = (error: string): ObjectCheck => ({ error, optionalMissing: [], extraFields: [] })

export function validateObjectAgainstFields(object: Members, fields: KindFields, schemas: NestedSchemas): ObjectCheck {
  return checkMembers(object, Object.entries(object), fields, 'inline_object', schemas)
}

function checkMembers(
  object: Members,
  members: readonly [string, unknown][],
  fields: KindFields,
  owner: string,
  schemas: NestedSchemas,
): ObjectCheck {
  const optionalMissing = Object.keys(fields).filter((name) => !Object.hasOwn(object, name))
  const extraFields: string[] = []
  for (const [key, value] of members) {
    const field = Object.hasOwn(fields, key) ? fields[key] : undefined
    if (!field) {
      extraFields.push(key)
      continue
    }
    const error = validateFinalFieldValue(field, value, key, owner, schemas)
    if (error) return { error, optionalMissing, extraFields }
  }
  return { error: null, optionalMissing, extraFields }
}

/** The full check of a finished value. */
export function validateFinalFieldValue(
  field: KindField,
  value: unknown,
  key: string,
  owner: string,
  schemas: NestedSchemas,
): string | undefined {
  const mustBe = (what: string) => `Field "${key}" on kind "${owner}" must be ${what}.`
  if (field.type === 'json' || (value === null && field.nullable)) return undefined
  switch (field.type) {
    case 'json[]':
      if (value === null) return `Field "${key}" on kind "${owner}" cannot be null.`
      return Array.isArray(value) ? undefined : mustBe('an array')
    case 'array':
      // Its items are values of kinds, which are checked on their own.
      return Array.isArray(value) ? undefined : mustBe('an array')
    case 'union[]': {
      if (!Array.isArray(value)) return mustBe('an array')
      const fits = value.every((item) => isOneOf(field.scalars, item))
      return fits ? undefined : mustBe(`an array of ${field.scalars.join(' | ')}`)
    }
    case 'string[]':
    case 'number[]':
    case 'boolean[]': {
      if (!Array.isArray(value)) return mustBe('an array')
      const itemType = scalarArrayItemType(field.type)
      if (!value.every((item) => typeof item === itemType)) return mustBe(`an array of ${itemType}s`)
      if (field.type !== 'string[]' || !field.values || field.open) return undefined
      const allowed = new Set(field.values)
      const fits = value.every((item) => allowed.has(item))
      return fits ? undefined : `Field "${key}" on kind "${owner}" items must be one of: ${field.values.join(', ')}.`
    }
    case 'object': {
      if (!isRecord(value)) return mustBe('an object')
      const named = Object.hasOwn(value, KIND_KEY) ? value[KIND_KEY] : field.kind
      if (named !== field.kind) return mustBe(`kind "${field.kind}"`)
      const schema = nestedSchema(field.kind, schemas)
      if (!schema) return `Unknown nested kind "${field.kind}" on field "${key}".`
      return validateObjectAsKind(value, field.kind, schema, schemas).error ?? undefined
    }
    case 'inline_object':
      if (!isRecord(value)) return mustBe('an inline object')
      return validateObjectAgainstFields(value, field.fields, schemas).error ?? undefined
    case 'record':
      return isRecord(value) ? validateRecordObject(value, field.values) : mustBe('a record object')
    case 'union': {
      if (!isRecord(value)) return validateScalarField(field, value, key)
      if (!field.kinds?.length) return mustBe(field.scalars.join(' | '))
      const kind = kindOfValue(value)
      if (kind === null || !field.kinds.includes(kind)) return mustBe(`one of kinds: ${field.kinds.join(', ')}`)
      const schema = nestedSchema(kind, schemas)
      if (!schema) return `Unknown union member kind "${kind}" on field "${key}".`
      return validateObjectAgainstSchema(value, schema, schemas).error ?? undefined
    }
    case 'string':
    case 'number':
    case 'boolean':
    case 'enum':
      return validateScalarField(field, value, key)
    default:
      // A schema that came with a page may name a type that this code doesn't know.
      return `Unsupported field schema for "${key}".`
  }
}

/** Whether a check failed only because nobody knows the schema of a kind in the value. */
export const lacksNestedSchema = (error: string): boolean => /^Unknown (?:nested|union member) kind/.test(error)

function nestedSchema(kind: string, schemas: NestedSchemas): KindSchema | undefined {
  const schema = schemas.schemaOf(kind)
  if (!schema) schemas.requestSchema?.(kind)
  return schema ?? undefined
}

export function validateScalarField(field: KindField, value: unknown, key: string): string | undefined {
  const mustBe = (what: string) => `Field "${key}" must be ${what}.`
  if (value === null) return field.nullable ? undefined : `Field "${key}" cannot be null.`
  switch (field.type) {
    case 'enum':
      if (typeof value !== 'string') return mustBe('a string')
      return field.open || field.values.includes(value) ? undefined : mustBe(`one of: ${field.values.join(', ')}`)
    case 'union':
      return isOneOf(field.scalars, value) ? undefined : mustBe(field.scalars.join(' | '))
    case 'string':
    case 'boolean':
      return typeof value === field.type ? undefined : mustBe(field.type)
    case 'number':
      if (typeof value !== 'number') return mustBe('number')
      if (field.min !== undefined && value < field.min) return mustBe(`>= ${field.min}`)
      if (field.max !== undefined && value > field.max) return mustBe(`<= ${field.max}`)
      return undefined
    default:
      return `Field "${key}" is not a scalar.`
  }
}

const isOneOf = (scalars: readonly ScalarType[], value: unknown) => scalars.some((scalar) => typeof value === scalar)

/** The light check of a value that is put into an inline object, perhaps before it has any members. */
export function validateValueAgainstField(
  field: KindField,
  placement: Placement,
  value: unknown,
  key: string,
): string | undefined {
  const mustBe = (what: string) => `Field "${key}" must be ${what}.`
  const { type } = field
  if (type === 'json' || (value === null && field.nullable)) return undefined
  if (type === 'array' || type === 'json[]' || type === 'union[]' || isScalarArrayType(type)) {
    return placement === 'array' ? undefined : mustBe('an array')
  }
  if (type === 'object' || type === 'inline_object') return placement === 'object' ? undefined : mustBe('an object')
  if (type === 'record') return placement === 'object' ? undefined : mustBe('a record object')
  if (type === 'union' && field.kinds?.length && placement === 'object') return undefined
  return placement === 'scalar' ? validateScalarField(field, value, key) : mustBe('a scalar')
}

/** The light check of a value that is put into a record. */
export function validateRecordScalar(values: RecordValueType, value: unknown, key: string): string | undefined {
  if (values === 'json') return undefined
  if (typeof value === 'object' && value !== null) return `Record field "${key}" must be a scalar.`
  return typeof value === values ? undefined : `Record field "${key}" must be ${values}.`
}

export function validateRecordObject(object: Members, values: RecordValueType): string | undefined {
  if (values === 'json') return undefined
  const odd = Object.entries(object).find(([, value]) => typeof value !== values)
  return odd && `Record key "${odd[0]}" must be ${values}.`
}
