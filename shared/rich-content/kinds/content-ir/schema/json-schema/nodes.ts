import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { SCALAR_TYPES, type ScalarType } from '../../field-types'

/** Any object in a JSON Schema that describes a value. */
export type SchemaNode = Readonly<Record<string, unknown>>

/** What the node says of the types of its value, in the words of field types. */
export interface NodeType {
  /** The first of the members, "null" when there is nothing else. */
  readonly type: string | undefined
  readonly members: readonly string[]
  readonly nullable: boolean
}

export function typeOf(node: SchemaNode): NodeType {
  const { type } = node
  if (Array.isArray(type)) {
    const texts = textsIn(type)
    const members = [...new Set(texts.filter((text) => text !== 'null').map(fieldWord))]
    const nullable = texts.includes('null')
    return { type: members[0] ?? (nullable ? 'null' : undefined), members, nullable }
  }
  const named = typeof type === 'string' ? fieldWord(type) : typeByKeywords(node)
  return { type: named, members: named === undefined ? [] : [named], nullable: false }
}

const fieldWord = (type: string) => (type === 'integer' ? 'number' : type)

function typeByKeywords(node: SchemaNode): string | undefined {
  if (has(node, 'enum')) return 'string'
  if (has(node, 'properties')) return 'object'
  return has(node, 'items') ? 'array' : undefined
}

const TELLING = [
  'type',
  'enum',
  'const',
  'properties',
  'items',
  'additionalProperties',
  'anyOf',
  'oneOf',
  'allOf',
  '$ref',
]

/** Whether the node takes any value. */
export const isTypeless = (node: SchemaNode): boolean => !TELLING.some((keyword) => has(node, keyword))

const has = (node: SchemaNode, keyword: string) => node[keyword] !== undefined

/** The kind that an object of this node's form names in itself. */
export function declaredKind(node: SchemaNode): string | undefined {
  const tag = isRecord(node.properties) ? ownNode(node.properties, KIND_KEY) : undefined
  if (!tag) return undefined
  const slug = typeof tag.const === 'string' ? tag.const : textsIn(tag.enum).find((text) => text !== '')
  return slug || undefined
}

export function ownNode(nodes: SchemaNode, name: string): SchemaNode | undefined {
  const node = Object.hasOwn(nodes, name) ? nodes[name] : undefined
  return isRecord(node) ? node : undefined
}

export function variantsOf(node: SchemaNode): readonly unknown[] | undefined {
  return [node.anyOf, node.oneOf].find((list) => Array.isArray(list))
}

export const textsIn = (list: unknown): string[] =>
  Array.isArray(list) ? list.filter((item) => typeof item === 'string') : []

export const isScalar = (type: string | undefined): type is ScalarType => SCALAR_TYPES.some((scalar) => scalar === type)
