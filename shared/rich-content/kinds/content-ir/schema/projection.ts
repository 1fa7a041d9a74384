import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { type IrResidue, isEmptyResidue } from '../envelope'
import type { KindField, KindSchema } from './kind-schema'

export interface Projection {
  readonly value: Record<string, unknown>
  /** What the schema has no place for; nothing when all of it fits. */
  readonly residue: IrResidue | null
}

/** The object as its kind's schema has it: known fields in the schema's order, required ones never missing. */
export function projectOntoSchema(schema: KindSchema, object: Readonly<Record<string, unknown>>): Projection {
  const members: [string, unknown][] = schema.kind ? [[KIND_KEY, schema.kind]] : []
  const optionalMissing: string[] = []
  for (const [name, field] of Object.entries(schema.fields)) {
    const value = Object.hasOwn(object, name) ? object[name] : undefined
    if (value !== undefined) members.push([name, value])
    else if (field.required) members.push([name, defaultFieldValue(field)])
    else optionalMissing.push(name)
  }
  const extra = Object.entries(object).filter(([key]) => key !== KIND_KEY && !Object.hasOwn(schema.fields, key))
  const residue: IrResidue = {
    extra: extra.length > 0 ? Object.fromEntries(extra) : null,
    optionalMissing: optionalMissing.length > 0 ? optionalMissing : null,
    notices: null,
  }
  return { value: Object.fromEntries(members), residue: isEmptyResidue(residue) ? null : residue }
}

/** What stands in the place of a required field that is missing. */
export function defaultFieldValue(field: KindField): unknown {
  if (field.nullable) return null
  switch (field.type) {
    case 'string':
    case 'enum':
      return ''
    case 'number':
      return 0
    case 'boolean':
      return false
    case 'string[]':
    case 'number[]':
    case 'boolean[]':
    case 'json[]':
    case 'union[]':
    case 'array':
      return []
    case 'object':
    case 'inline_object':
    case 'record':
      return {}
    case 'union':
      if (field.scalars.includes('string')) return ''
      if (field.scalars.includes('number')) return 0
      return field.scalars.includes('boolean') ? false : {}
    default:
      return null
  }
}
