// What a framed page may ask the page around it to draw.
import { kindAddressProblem, recordAddressProblem } from '@quendal/content-ir/addresses'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'

type Fields = Readonly<Record<string, unknown>>

export type RenderBlockRequest =
  | { readonly type: 'kind'; readonly kind: string; readonly value?: unknown }
  | { readonly type: 'kind'; readonly address: Fields }
  | { readonly type: 'applet' | 'data_page' | 'space_page' | 'run'; readonly id: string }

const REQUEST_SENTENCE =
  'A Render Block is asked for as {type:"kind", kind, value}, {type:"kind", address}, or {type:"applet"|"data_page"|"space_page"|"run", id}, with nothing else.'
const RECORD_SENTENCE = `A shape is drawn from a record's address (a relation or a table record with its id); a value goes inline as {type:"kind", kind, value}.`
const RUN_SENTENCE = 'A run is its own block: ask for {type:"run", id}.'
const INLINE_RECORD_SENTENCE =
  'A record is asked for by its address ({type:"kind", address}), never as an inline value.'
const BLANK_KIND_SENTENCE = 'A __kind is named or absent, never blank (rule 31).'

const ID = /^[\w.:-]{1,200}$/
const TYPES_BY_ID: readonly unknown[] = ['applet', 'data_page', 'space_page', 'run']
const RECORD_KINDS = ['relation', 'platform_record']

const DEEPEST = 64
/** Roughly, in characters of JSON. */
const LONGEST = 10_000_000

/** Whether the object has these members, perhaps the optional ones, and no other. */
export function hasOnly(value: Fields, required: readonly string[], optional: readonly string[] = []): boolean {
  const keys = Object.keys(value)
  return required.every((key) => keys.includes(key)) && keys.every((key) => [...required, ...optional].includes(key))
}

/**
 * Whether the value can be written as JSON of a sane length. Messages carry more than JSON: values that contain themselves,
 * or one part so often that its text would never end.
 */
export function isWritable(value: unknown): boolean {
  const measured = new Map<object, { readonly depth: number; readonly length: number }>()
  const open = new Set<object>()

  function measure(part: unknown, level: number): { depth: number; length: number } | undefined {
    if (typeof part === 'bigint') return undefined
    if (typeof part === 'string') return { depth: 0, length: part.length }
    if (typeof part !== 'object' || part === null) return { depth: 0, length: 1 }
    let size = measured.get(part)
    if (!size) {
      // A list counts by its length, since its gaps are written too.
      let length = Array.isArray(part) ? part.length : ArrayBuffer.isView(part) ? part.byteLength : 1
      if (open.has(part) || level >= DEEPEST || length > LONGEST) return undefined
      let depth = 0
      open.add(part)
      for (const [key, member] of Object.entries(part)) {
        const inner = measure(member, level + 1)
        if (!inner) return undefined
        depth = Math.max(depth, inner.depth)
        length += key.length + inner.length
      }
      open.delete(part)
      size = { depth: depth + 1, length }
      measured.set(part, size)
    }
    return level + size.depth > DEEPEST || size.length > LONGEST ? undefined : size
  }
  return measure(value, 0) !== undefined
}

function inlineKindProblem(kind: string, value: unknown): string | null {
  if (kind.trim() === '') return BLANK_KIND_SENTENCE
  if (RECORD_KINDS.includes(kind) || kind.startsWith('table:')) return INLINE_RECORD_SENTENCE
  if (!isPlainRecord(value)) return kindAddressProblem({ [KIND_KEY]: kind, value })
  const own = Object.hasOwn(value, KIND_KEY) ? value[KIND_KEY] : undefined
  if (own === '') return BLANK_KIND_SENTENCE
  if (own !== undefined && own !== kind) {
    return `The value names ${typeof own === 'string' ? own : JSON.stringify(own)}, not ${kind}.`
  }
  return kindAddressProblem({ ...value, [KIND_KEY]: kind })
}

function addressProblem(address: Fields): string | null {
  const problem = recordAddressProblem(address, RECORD_SENTENCE)
  if (problem !== null) return problem
  return address.token === 'run' || address.token === 'operation' ? RUN_SENTENCE : null
}

type CheckedRequest = { readonly request: RenderBlockRequest } | { readonly problem: string }

export function checkRenderBlockRequest(block: unknown): CheckedRequest {
  const refused = { problem: REQUEST_SENTENCE }
  if (!isPlainRecord(block) || !isWritable(block)) return refused
  const { type, kind, value, address, id } = block
  if (type !== 'kind') {
    const isById = TYPES_BY_ID.includes(type) && hasOnly(block, ['type', 'id']) && typeof id === 'string' && ID.test(id)
    return isById ? { request: block as RenderBlockRequest } : refused
  }
  let problem: string | null
  if (hasOnly(block, ['type', 'kind'], ['value']) && typeof kind === 'string') problem = inlineKindProblem(kind, value)
  else if (hasOnly(block, ['type', 'address']) && isPlainRecord(address)) problem = addressProblem(address)
  else return refused
  return problem === null ? { request: block as RenderBlockRequest } : { problem }
}
