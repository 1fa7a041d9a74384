import { isPlainRecord } from '@quendal/kit/unknown-value'
import { isPrototypeName } from '../reserved-names'

/** What a page file may see of a value: its own plain data, and nothing that leads out of it. */
export function readMember(value: unknown, name: string): unknown {
  if (value === null || value === undefined) return undefined
  if (isPrototypeName(name)) throw new Error(`"${name}" cannot be read`)
  if (name === 'length' && (typeof value === 'string' || Array.isArray(value))) return value.length
  if (Array.isArray(value)) return /^\d+$/.test(name) ? value[Number(name)] : undefined
  return isPlainRecord(value) && Object.hasOwn(value, name) ? value[name] : undefined
}
