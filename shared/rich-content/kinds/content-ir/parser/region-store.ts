import { isRecord } from '@quendal/kit/unknown-value'
import {
  type IrEnvelope,
  type IrNode,
  type IrNotice,
  type IrResidue,
  type IrRoot,
  JSON_DISCRIMINATOR,
  KIND_PARSER_ENGINE,
} from '../envelope'
import { memberAt, pathKeyOf } from '../path-keys'
import type { KindParserEvent, KindPath, KindSnapshot, RawObject } from './events'
import { setOwnMember } from './own-member'

/** A typed object of the region. */
export interface RegionNode {
  readonly kind: string
  readonly kindState: 'resolved'
  readonly path: KindPath
  readonly pathKey: string
  readonly value: unknown
  readonly residue: IrResidue | null
  readonly complete: boolean
  /** Goes up with each change of the object or of one inside it. */
  readonly version: number
}

/** All that is known of one place in the region's value. */
interface Place {
  readonly path: KindPath
  readonly parent: Place | undefined
  readonly children: Map<string | number, Place>
  /** The latest state of a typed object. */
  typed?: TypedState | undefined
  raw?: Pick<RawObject, 'reason' | 'kind' | 'cause'>
  kind?: string
  awaitsSchema: boolean
  /** The simple fields of an object whose schema hasn't come. */
  readonly early: Map<string, unknown>
}

interface TypedState {
  readonly snapshot: KindSnapshot
  /** What changed inside since the snapshot: typed objects, and others that turned out to be plain data. */
  readonly changes: { readonly place: Place; readonly plain?: unknown }[]
  version: number
  made?: { readonly version: number; readonly value: unknown }
}

/**
 * Keeps what a parser tells of one value, and makes an envelope of it. Values are put together only when somebody reads
 * them, since a long list changes the object around it with each of its items.
 */
export class RegionNodeStore {
  readonly #root = newPlace([], undefined)
  /** In the order in which they came to be typed. */
  readonly #typed = new Set<Place>()
  readonly #plain = new Set<Place>()
  readonly #dirty = new Set<Place>()
  readonly #rescues: IrNotice[] = []
  #status: IrRoot['status'] = 'streaming'
  #errorReason: string | undefined
  #rootPlain: Record<string, unknown> | undefined
  #completedKind = ''

  get status(): IrRoot['status'] {
    return this.#status
  }

  get hasDirty(): boolean {
    return this.#dirty.size > 0
  }

  /** The keys of the places that changed since this was last asked. */
  drainDirty(): string[] {
    const keys = [...this.#dirty].map(({ path }) => pathKeyOf(path))
    this.#dirty.clear()
    return keys
  }

  listNodes(): RegionNode[] {
    return [...this.#typed].flatMap((place) => this.#nodeOf(place) ?? [])
  }

  getNode(pathKey: string): RegionNode | null {
    const place = [...this.#typed].find(({ path, typed }) => typed && pathKeyOf(path) === pathKey)
    return (place && this.#nodeOf(place)) ?? null
  }

  isRawPath(pathKey: string): boolean {
    return [...this.#plain].some(({ path }) => pathKeyOf(path) === pathKey)
  }

  applyEvent(event: KindParserEvent): void {
    switch (event.type) {
      case 'kind_identified':
      case 'pending_schema': {
        const place = this.#placeOf(event.path)
        place.kind = event.kind
        if (event.type === 'pending_schema') place.awaitsSchema = true
        this.#dirty.add(place)
        return
      }
      case 'field': {
        const owner = this.#placeOf(event.path.slice(0, -1))
        if (owner.typed || !owner.kind || (typeof event.value === 'object' && event.value !== null)) return
        owner.early.set(event.key, event.value)
        this.#dirty.add(owner)
        return
      }
      case 'block_snapshot':
        this.#takeSnapshot(this.#placeOf(event.path), event)
        return
      case 'raw_object':
        this.#takePlain(this.#placeOf(event.path), event)
        return
      case 'complete':
        this.#status = this.#errorReason === undefined ? 'complete' : 'error'
        this.#completedKind = event.kind
        if (this.#root.raw && isRecord(event.value)) {
          const merged = this.#merge(this.#root, this.#rootPlain, event.value, 'complete')
          if (isRecord(merged)) this.#rootPlain = merged
        }
        this.#dirty.add(this.#root)
        return
      case 'error':
        this.#errorReason = event.reason
        this.#status = 'error'
        this.#dirty.add(this.#root)
    }
  }

  #placeOf(path: KindPath): Place {
    let place = this.#root
    for (const [index, step] of path.entries()) {
      const next = place.children.get(step) ?? newPlace(path.slice(0, index + 1), place)
      place.children.set(step, next)
      place = next
    }
    return place
  }

  #takeSnapshot(place: Place, snapshot: KindSnapshot) {
    place.awaitsSchema = false
    place.early.clear()
    if (place.raw) return
    place.typed = { snapshot, changes: [], version: (place.typed?.version ?? 0) + 1 }
    this.#typed.add(place)
    this.#dirty.add(place)
    this.#tellAncestors({ place })
  }

  #takePlain(place: Place, { reason, kind, cause, value }: RawObject) {
    place.awaitsSchema = false
    place.early.clear()
    const before = place.typed ? currentValue(place, place.typed) : place === this.#root ? this.#rootPlain : undefined
    const plain = this.#merge(place, before, value, reason)
    place.raw = { reason, cause, ...(kind && { kind }) }
    place.typed = undefined
    this.#typed.delete(place)
    this.#plain.add(place)
    this.#dirty.add(place)
    if (place !== this.#root) this.#tellAncestors({ place, plain })
    else if (isRecord(plain)) this.#rootPlain = plain
  }

  /** The new data over the old, of which nothing gets lost. */
  #merge(place: Place, before: unknown, now: unknown, reason: string): unknown {
    if (!isRecord(before) || (now != null && !isRecord(now))) return now
    const rescued = Object.keys(before).filter((key) => !now || !Object.hasOwn(now, key))
    if (rescued.length === 0) return now
    const where = pathKeyOf(place.path) || '<root>'
    this.#rescues.push({
      code: 'degrade_data_rescued',
      message: `degrade (${reason}) at path "${where}" would have dropped: ${rescued.join(', ')}`,
    })
    return now ? { ...before, ...now } : before
  }

  /** A change shows in every typed object around it. */
  #tellAncestors(first: TypedState['changes'][number]) {
    let change = first
    for (let place = first.place.parent; place; place = place.parent) {
      const { typed } = place
      if (!typed) continue
      const last = typed.changes.at(-1)
      if (last?.place !== change.place || 'plain' in last || 'plain' in change) typed.changes.push(change)
      typed.version++
      this.#dirty.add(place)
      change = { place }
    }
  }

  #nodeOf(place: Place): RegionNode | undefined {
    const { path, typed } = place
    if (!typed) return undefined
    const { kind, residue, complete } = typed.snapshot
    const { version } = typed
    const pathKey = pathKeyOf(path)
    return { kind, kindState: 'resolved', path, pathKey, value: currentValue(place, typed), residue, complete, version }
  }

  buildEnvelope(fingerprint: string): IrEnvelope {
    const value = this.#rootValue()
    const nodes = [...this.#typed].filter((place) => place !== this.#root)
    // Keys are paths joined by dots, so some lead elsewhere, or to the root.
    const indexed = nodes.filter(({ path }) => {
      const found = memberAt(value, pathKeyOf(path))
      const own = memberOf(value, path)
      return path.length > 0 && pathKeyOf(path) !== '' && (own === undefined || found === own)
    })
    const index = new Map<string, IrNode>()
    for (const { path, typed } of indexed) {
      if (!typed || index.has(pathKeyOf(path))) continue
      const { kind, complete, residue } = typed.snapshot
      const status = complete ? 'complete' : 'streaming'
      index.set(pathKeyOf(path), { kind, kindState: 'resolved', status, ...(residue && { residue }) })
    }
    for (const place of this.#plain) {
      const key = pathKeyOf(place.path)
      if (place === this.#root || key === '' || index.has(key)) continue
      index.set(key, { kind: place.raw?.kind ?? '', kindState: plainState(place), status: 'complete' })
    }
    const isIndexed = new Set(indexed)
    const others = nodes.filter((place) => !isIndexed.has(place))
    return {
      v: 1,
      engine: KIND_PARSER_ENGINE,
      fingerprint,
      root: {
        role: 'structured',
        kind: this.#rootKind(),
        kindState: this.#rootState(),
        discriminator: JSON_DISCRIMINATOR,
        path: [],
        status: this.#status,
        value: withExtras(value, others),
        residue: this.#rootResidue(),
      },
      ...(index.size > 0 && { nodeIndex: Object.fromEntries(index) }),
    }
  }

  #rootValue(): unknown {
    const { typed, early } = this.#root
    return typed ? currentValue(this.#root, typed) : (this.#rootPlain ?? Object.fromEntries(early))
  }

  #rootKind(): string {
    const { raw, typed, kind } = this.#root
    if (raw) return raw.kind ?? ''
    return typed?.snapshot.kind ?? (this.#completedKind || (kind ?? ''))
  }

  #rootState(): IrRoot['kindState'] {
    const { raw, typed, awaitsSchema, kind } = this.#root
    if (raw) return plainState(this.#root)
    if (typed) return 'resolved'
    if (awaitsSchema) return 'pending_schema'
    if (this.#status !== 'streaming') return 'raw'
    return kind ? 'pending_schema' : 'pending_kind'
  }

  #rootResidue(): IrResidue | null {
    const { raw, typed } = this.#root
    const own = typed?.snapshot.residue ?? null
    const notices: IrNotice[] = [
      ...(this.#errorReason === undefined ? [] : [{ code: 'parse_error', message: this.#errorReason }]),
      ...(raw ? [{ code: 'raw_fallback', message: raw.reason }] : []),
      ...this.#rescues,
    ]
    if (notices.length === 0) return own
    return {
      extra: own?.extra ?? null,
      optionalMissing: own?.optionalMissing ?? null,
      notices: [...(own?.notices ?? []), ...notices],
    }
  }
}

const newPlace = (path: KindPath, parent: Place | undefined): Place => ({
  path,
  parent,
  children: new Map(),
  awaitsSchema: false,
  early: new Map(),
})

const plainState = ({ raw }: Place) => (raw?.cause === 'unverified' ? 'unverified' : 'raw')

/** The typed object with all typed ones inside it as they are now. */
function currentValue(place: Place, typed: TypedState): unknown {
  if (typed.made?.version !== typed.version) {
    const writer = new MemberWriter(settled(typed.snapshot.value, place, true))
    for (const change of typed.changes) {
      const steps = change.place.path.slice(place.path.length)
      // A typed object that has become plain data since only holds its place here; its data comes in a later change.
      const isPlain = 'plain' in change
      const value = isPlain ? change.plain : change.place.typed && currentValue(change.place, change.place.typed)
      writer.write(steps, value ?? null)
    }
    typed.made = { version: typed.version, value: writer.value }
  }
  return typed.made?.value
}

/** The value with the typed objects in it in their own form. What holds none stays the value itself. */
function settled(value: unknown, place: Place | undefined, isOwn = false): unknown {
  if (typeof value !== 'object' || value === null || !place) return value
  if (place.typed && !isOwn) return currentValue(place, place.typed)
  if (place.children.size === 0) return value
  if (Array.isArray(value)) return value.map((item, index) => settled(item, place.children.get(index)))
  const members = Object.entries(value).map(([key, member]) => [key, settled(member, place.children.get(key))])
  return Object.fromEntries(members)
}

type Container = Record<string | number, unknown>

/** Writes members of a value along their paths, and copies each object and list on the way once. */
class MemberWriter {
  value: unknown
  readonly #own = new WeakSet<object>()

  constructor(value: unknown) {
    this.value = value
  }

  write(path: KindPath, member: unknown): void {
    const last = path.at(-1)
    if (last === undefined) return
    let container = this.#ownCopy(this.value, path[0])
    this.value = container
    for (const [index, step] of path.slice(0, -1).entries()) {
      const inner = this.#ownCopy(Object.hasOwn(container, step) ? container[step] : undefined, path[index + 1])
      setOwnMember(container, `${step}`, inner)
      container = inner
    }
    setOwnMember(container, `${last}`, member)
  }

  #ownCopy(value: unknown, nextStep: string | number | undefined): Container {
    if (typeof value === 'object' && value !== null && this.#own.has(value)) return value as Container
    const known = typeof value === 'object' && value !== null ? value : typeof nextStep === 'number' ? [] : {}
    const copy = (Array.isArray(known) ? [...known] : { ...known }) as Container
    this.#own.add(copy)
    return copy
  }
}

function memberOf(value: unknown, path: KindPath): unknown {
  let member = value
  for (const step of path) {
    if (typeof member !== 'object' || member === null || !Object.hasOwn(member, step)) return undefined
    member = (member as Container)[step]
  }
  return member
}

/** The value with what their schemas don't know put back into these objects, since the index has no entry for them. */
function withExtras(value: unknown, places: readonly Place[]): unknown {
  const writer = new MemberWriter(value)
  for (const { path, typed } of places) {
    const object = memberOf(writer.value, path)
    const extra = typed?.snapshot.residue?.extra
    if (extra && isRecord(object)) writer.write(path, { ...object, ...extra })
  }
  return writer.value
}
