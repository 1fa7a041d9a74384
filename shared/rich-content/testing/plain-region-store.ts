import type { IrEnvelope, IrNotice } from '@quendal/content-ir/envelope'
import type { KindParserEvent, KindPath } from '@quendal/content-ir/parser/events'
import { isRecord } from '@quendal/kit/unknown-value'

type Json = Record<string | number, unknown>

interface PlainNode {
  readonly kind: string
  readonly value: unknown
  readonly residue: unknown
  readonly complete: boolean
}

/**
 * The rules of the region's store as one would write them down: each event changes all values around it at once. That
 * takes far too long for long texts, but says what the real store has to answer.
 */
export class PlainRegionStore {
  readonly #nodes = new Map<string, PlainNode>()
  readonly #raw = new Map<string, { reason: string; kind: string; cause: string }>()
  readonly #kinds = new Map<string, string>()
  readonly #pending = new Set<string>()
  readonly #early = new Map<string, Json>()
  readonly #rescues: IrNotice[] = []
  #status = 'streaming'
  #error: string | undefined
  #rootPlain: unknown
  #completedKind = ''

  applyEvent(event: KindParserEvent): void {
    const key = 'path' in event ? keyOf(event.path) : ''
    if (event.type === 'kind_identified') {
      this.#kinds.set(key, event.kind)
    } else if (event.type === 'pending_schema') {
      this.#kinds.set(key, event.kind)
      this.#pending.add(key)
    } else if (event.type === 'field') {
      const owner = keyOf(event.path.slice(0, -1))
      if (this.#nodes.has(owner) || !this.#kinds.get(owner) || isContainer(event.value)) return
      this.#early.set(owner, { ...this.#early.get(owner), [event.key]: event.value })
    } else if (event.type === 'block_snapshot') {
      this.#settle(key)
      if (this.#raw.has(key)) return
      const { kind, residue, complete, path } = event
      const value = this.#stabilised(event.value, path, true)
      this.#nodes.set(key, { kind, value, residue, complete })
      this.#propagate(path, value)
    } else if (event.type === 'raw_object') {
      this.#settle(key)
      const before = this.#nodes.get(key)?.value ?? (key === '[]' ? this.#rootPlain : undefined)
      const merged = this.#merge(event.path, before, event.value, event.reason)
      this.#raw.set(key, { reason: event.reason, kind: event.kind ?? '', cause: event.cause })
      this.#nodes.delete(key)
      if (key !== '[]') this.#propagate(event.path, merged)
      else if (isRecord(merged)) this.#rootPlain = merged
    } else if (event.type === 'complete') {
      this.#status = this.#error === undefined ? 'complete' : 'error'
      this.#completedKind = event.kind
      if (this.#raw.has('[]') && isRecord(event.value)) {
        this.#rootPlain = this.#merge([], this.#rootPlain, event.value, 'complete')
      }
    } else if (event.type === 'error') {
      this.#error = event.reason
      this.#status = 'error'
    }
  }

  #settle(key: string) {
    this.#pending.delete(key)
    this.#early.delete(key)
  }

  #stabilised(value: unknown, path: KindPath, isOwn = false): unknown {
    const node = this.#nodes.get(keyOf(path))
    if (!isContainer(value)) return value
    if (Array.isArray(value)) return value.map((item, index) => this.#stabilised(item, [...path, index]))
    if (node && !isOwn) return node.value
    return Object.fromEntries(
      Object.entries(value).map(([key, member]) => [key, this.#stabilised(member, [...path, key])]),
    )
  }

  #propagate(path: KindPath, value: unknown) {
    for (let length = path.length - 1; length >= 0; length--) {
      const ancestor = path.slice(0, length)
      const node = this.#nodes.get(keyOf(ancestor))
      if (!node) continue
      const changed = withMember(node.value, path.slice(length), value)
      this.#nodes.set(keyOf(ancestor), { ...node, value: changed })
      this.#propagate(ancestor, changed)
      return
    }
  }

  #merge(path: KindPath, before: unknown, now: unknown, reason: string): unknown {
    if (!isRecord(before) || (now != null && !isRecord(now))) return now
    const rescued = Object.keys(before).filter((key) => !now || !Object.hasOwn(now, key))
    if (rescued.length === 0) return now
    const where = path.join('.') || '<root>'
    const message = `degrade (${reason}) at path "${where}" would have dropped: ${rescued.join(', ')}`
    this.#rescues.push({ code: 'degrade_data_rescued', message })
    return { ...before, ...now }
  }

  buildEnvelope(): Pick<IrEnvelope, 'nodeIndex'> & { readonly root: object } {
    const node = this.#nodes.get('[]')
    const raw = this.#raw.get('[]')
    const residue = node?.residue as { extra: unknown; optionalMissing: unknown } | null | undefined
    const notices = [
      ...(this.#error === undefined ? [] : [{ code: 'parse_error', message: this.#error }]),
      ...(raw ? [{ code: 'raw_fallback', message: raw.reason }] : []),
      ...this.#rescues,
    ]
    const named = this.#kinds.get('[]') ?? ''
    const stateOf = ({ cause }: { cause: string }) => (cause === 'unverified' ? 'unverified' : 'raw')
    const open = this.#status === 'streaming' ? (named ? 'pending_schema' : 'pending_kind') : 'raw'
    const nested = [...this.#nodes].filter(([key]) => key !== '[]')
    const index = [
      ...nested.map(([key, { kind, complete, residue: left }]) => [
        JSON.parse(key).join('.'),
        {
          kind,
          kindState: 'resolved',
          status: complete ? 'complete' : 'streaming',
          ...(left ? { residue: left } : {}),
        },
      ]),
      ...[...this.#raw]
        .filter(([key]) => key !== '[]')
        .map(([key, about]) => [
          JSON.parse(key).join('.'),
          { kind: about.kind, kindState: stateOf(about), status: 'complete' },
        ]),
    ]
    return {
      root: {
        kind: raw ? raw.kind : (node?.kind ?? (this.#completedKind || named)),
        kindState: raw ? stateOf(raw) : node ? 'resolved' : this.#pending.has('[]') ? 'pending_schema' : open,
        status: this.#status,
        value: node?.value ?? this.#rootPlain ?? this.#early.get('[]') ?? {},
        residue:
          notices.length > 0
            ? { extra: residue?.extra ?? null, optionalMissing: residue?.optionalMissing ?? null, notices }
            : (residue ?? null),
      },
      ...(index.length > 0 && { nodeIndex: Object.fromEntries(index) }),
    }
  }
}

const keyOf = (path: KindPath) => JSON.stringify(path)
const isContainer = (value: unknown): value is object => typeof value === 'object' && value !== null

function withMember(value: unknown, [step, ...rest]: KindPath, member: unknown): unknown {
  if (step === undefined) return member
  const known = isContainer(value) ? value : typeof step === 'number' ? [] : {}
  const copy = (Array.isArray(known) ? [...known] : { ...known }) as Json
  copy[step] = withMember(Object.hasOwn(copy, step) ? copy[step] : undefined, rest, member)
  return copy
}
