import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import type { KindField, KindFields, KindSchema } from '../kind-schema'
import { declaredKind, ownNode, type SchemaNode, textsIn } from './nodes'

export interface ConversionProblem {
  readonly severity: 'error' | 'warning' | 'info'
  /** Where in the schema; empty for the whole of it. */
  readonly path: string
  readonly message: string
}

export interface Place {
  readonly path: string
  /** The name of the property that it belongs to. */
  readonly name: string
}

/** The field for a node; nothing, and a problem, when there is no such field. */
export type NodeRule = (conversion: Conversion, node: SchemaNode, place: Place) => KindField | undefined

export type Reference =
  | { readonly kind: string; readonly node: SchemaNode }
  /** The definition names no kind, so it stands for what it holds. */
  | { readonly kind?: undefined; readonly name: string; readonly node: SchemaNode }

/** Definitions that each use the next one twice would double at every level. What comes after these is any JSON value. */
const MOST_NODES = 20_000
const MOST_LEVELS = 400

const DEFINITION = /^#\/(?:\$defs|definitions)\/([^/]+)$/

/** One schema while it is converted: what it defines, the kinds found in it so far, and what was hard to convert. */
export class Conversion {
  readonly problems: ConversionProblem[] = []
  /** By slug; nothing yet for a kind that is being built, so that it may hold itself. */
  readonly kinds = new Map<string, KindSchema | undefined>()
  readonly #kind: string
  readonly #root: SchemaNode
  readonly #definitions: SchemaNode
  readonly #rule: NodeRule
  readonly #inlining = new Set<string>()
  #nodes = 0
  #level = 0

  constructor(kind: string, root: SchemaNode, rule: NodeRule) {
    this.#kind = kind
    this.#root = root
    this.#rule = rule
    this.#definitions = [root.$defs, root.definitions].find(isRecord) ?? {}
  }

  tell(severity: ConversionProblem['severity'], path: string, message: string): undefined {
    this.problems.push({ severity, path, message })
  }

  field(node: SchemaNode, place: Place): KindField | undefined {
    if (++this.#nodes > MOST_NODES || this.#level === MOST_LEVELS) return undefined
    this.#level++
    const field = this.#rule(this, node, place)
    this.#level--
    return field && { ...annotationsOf(node, field), ...field }
  }

  /** The fields of an object's properties. None is lost: what has no exact type is any JSON value. */
  fields(node: SchemaNode, path: string): KindFields {
    const required = new Set(textsIn(node.required))
    const properties = isRecord(node.properties) ? Object.entries(node.properties) : []
    return Object.fromEntries(
      properties.flatMap(([name, property]) => {
        if (name === KIND_KEY || !isRecord(property)) return []
        const field = this.#property(property, { name, path: path ? `${path}.${name}` : name })
        return [[name, required.has(name) ? { ...field, required: true } : field]]
      }),
    )
  }

  #property(node: SchemaNode, place: Place): KindField {
    const before = this.problems.length
    const field = this.field(node, place)
    if (field) return field
    const own = this.problems.splice(before)
    for (const { severity, path, message } of own) this.tell(severity === 'error' ? 'warning' : severity, path, message)
    const message = `Field "${place.name}" has no exact field type — carried as any JSON value (json) rather than dropped from the kind.`
    this.tell('warning', place.path, message)
    return { type: 'json' }
  }

  /** Nothing for a reference to elsewhere. */
  resolve(ref: string): Reference | undefined {
    if (ref === '#' || ref === '#/') return { kind: this.#kind, node: this.#root }
    const [, token] = DEFINITION.exec(ref) ?? []
    if (token === undefined) return undefined
    const name = decodeURIComponent(token.replaceAll('~1', '/').replaceAll('~0', '~'))
    const node = ownNode(this.#definitions, name)
    const kind = node && declaredKind(node)
    return node && (kind === undefined ? { name, node } : { kind, node })
  }

  /** What comes of the definition in the place of the node that refers to it; nothing when it holds itself. */
  inlined<Result>(
    { name, node }: { readonly name: string; readonly node: SchemaNode },
    { $ref: _, ...over }: SchemaNode,
    convert: (merged: SchemaNode) => Result,
  ): { readonly result: Result } | undefined {
    if (this.#inlining.has(name)) return undefined
    this.#inlining.add(name)
    const result = convert({ ...node, ...over })
    this.#inlining.delete(name)
    return { result }
  }

  /** Builds the kind from an object's properties, once. */
  addKind(kind: string, node: SchemaNode, path: string): void {
    if (this.kinds.has(kind) || !isRecord(node.properties)) return
    this.kinds.set(kind, undefined)
    this.kinds.set(kind, { kind, fields: this.fields(node, path) })
  }
}

function annotationsOf({ description, default: preset, ...node }: SchemaNode, { type }: KindField) {
  const numbers = type === 'number' ? { min: node.minimum, max: node.maximum, step: node.multipleOf } : {}
  return {
    ...(typeof description === 'string' && { description }),
    ...(preset !== undefined && { default: preset }),
    ...Object.fromEntries(Object.entries(numbers).filter(([, value]) => typeof value === 'number')),
  }
}
