/*
 * Answers which component draws a kind on a platform in a role, and keeps the rows behind that
 * answer fresh. resolve looks in the viewer's overlay, then in the shared rows, then in the
 * compiled entries. Shared rows arrive by ingestDbRows, recordKindAnswer, replaceDbRows or a read
 * that ensureComponent or refreshKind begins. One Lookup for each kind and platform holds the
 * state of its reads, retries and time limit. Changes are announced through KindVersions, after
 * which a listener asks again.
 */
import { messageOf } from '@quendal/kit/message-of'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { backgroundTimer, whenNetworkReturns } from '../reads/background-timer'
import type { KindComponentRow } from '../tables'
import { KindVersions } from './kind-versions'
import { chooseLayers, type LayerChoice, signatureOf, type ViewerLayers } from './layers'
import {
  type CompiledEntry,
  type ComponentResolution,
  type ComponentRole,
  type ResolverKey,
  resolutionOfEntry,
  resolutionOfRow,
  resolverKey,
} from './resolution'

/**
 * Its length is also the limit: three delays mean up to four reads in a row before the resolver
 * waits for the network.
 */
export const COMPONENT_READ_RETRY_MS: readonly number[] = [1000, 5000, 15_000]
export const LOOKUP_BOUND_MS = 10_000
const FRESH_MS = 10_000

export interface ComponentResolverOptions {
  compiledEntries?(): readonly CompiledEntry[]
  /** Changes whenever the compiled entries do. */
  compiledStamp?(): unknown
  /** All components of a kind on a platform. */
  loadForKind?(kind: string, platform: string): Promise<readonly KindComponentRow[]>
  /**
   * False parks the kind until someone refreshes it with an age of zero. Without this option a
   * failed read is retried.
   */
  retriesFailedRead?(error: unknown): boolean
  reportError?(fields: Readonly<Record<string, unknown>> & { readonly message: string }): void
  now?(): number
  lookupBoundMs?: number
}

/** What is known of one kind's components on one platform. */
interface Lookup {
  readonly kind: string
  readonly platform: string
  /**
   * Unset until some answer is known, be it from a read, ingestDbRows or recordKindAnswer. An
   * answer without rows counts as well.
   */
  answeredAt?: number
  /** Of the newest read. An older one changes nothing. */
  sequence: number
  reading?: Promise<void>
  failures: number
  isParked: boolean
  cancelRetry?: () => void
  cancelBound?: () => void
  /** It took too long, so the generic view shows until there is a response. */
  gaveUp: boolean
}

interface Overlay {
  readonly viewerId: string
  readonly signature: string
  readonly chosen: ReadonlyMap<ResolverKey, LayerChoice>
}

const differs = (one: KindComponentRow | undefined, other: KindComponentRow): boolean =>
  !one ||
  (one.id ?? null) !== (other.id ?? null) ||
  (['updatedAt', 'isActive', 'componentKey', 'source', 'componentSource'] as const).some(
    (field) => one[field] !== other[field],
  )

const keyOf = ({ kind, platform, role }: KindComponentRow) => resolverKey(kind, platform, role)

/** Knows which component draws a kind: a view of the person's own, one that everybody shares, or one of the page's. */
export class ComponentResolver {
  readonly #options: ComponentResolverOptions
  readonly #versions = new KindVersions()
  readonly #lookups = new Map<string, Lookup>()
  #shared = new Map<ResolverKey, KindComponentRow>()
  /**
   * Kept for as long as the stamp is the same. Without a compiledStamp the entries are asked for
   * once, at first use.
   */
  #compiled: { readonly stamp: unknown; readonly entries: ReadonlyMap<ResolverKey, CompiledEntry> } | undefined
  #overlay: Overlay | undefined
  #viewerNow: (() => string | null | undefined) | undefined

  constructor(options: ComponentResolverOptions = {}) {
    this.#options = options
  }

  /**
   * These copy members of #versions while the instance is built. Field initialisers run in order,
   * so #versions has to stay above them.
   */
  readonly getVersion = this.#versions.version
  readonly subscribe = this.#versions.subscribe
  readonly notifyWholesale = this.#versions.bumpAll
  readonly bumpKind = this.#versions.bumpKind
  readonly notifyChanged = this.#versions.bumpVersion

  getKindVersion(kind: string): number {
    return this.#versions.ofKind(kind)
  }

  subscribeKind(kind: string, listener: () => void): () => void {
    return this.#versions.subscribeKind(kind, listener)
  }

  resolve(kind: string, platform: string, role: ComponentRole): ComponentResolution | null {
    const own = this.overlayIsCurrent() ? this.#overlay?.chosen.get(resolverKey(kind, platform, role)) : undefined
    return own ? resolutionOfRow(own.row, own.scope) : this.resolveShared(kind, platform, role)
  }

  /** Without the views of the person's and the organizations' own. */
  resolveShared(kind: string, platform: string, role: ComponentRole): ComponentResolution | null {
    const key = resolverKey(kind, platform, role)
    const row = this.#shared.get(key)
    if (row) return resolutionOfRow(row)
    const entry = this.#compiledEntries().get(key)
    return entry ? resolutionOfEntry(entry) : null
  }

  hasCompiled(kind: string, platform: string, role: ComponentRole): boolean {
    return this.#compiledEntries().has(resolverKey(kind, platform, role))
  }

  #compiledEntries(): ReadonlyMap<ResolverKey, CompiledEntry> {
    const stamp = this.#options.compiledStamp?.()
    if (!this.#compiled || !Object.is(this.#compiled.stamp, stamp)) {
      const entries = this.#options.compiledEntries?.() ?? []
      // If two entries share a key, the later one counts.
      const byKey = entries.map((entry) => [resolverKey(entry.kind, entry.platform, entry.role), entry] as const)
      this.#compiled = { stamp, entries: new Map(byKey) }
    }
    return this.#compiled.entries
  }

  setOverlay(layers: ViewerLayers): void {
    const chosen = chooseLayers(layers)
    const before = this.#overlay
    const overlay = { viewerId: layers.viewerId, signature: signatureOf(chosen), chosen }
    this.#overlay = overlay
    // With no overlay before, the viewer already differs, so before.signature is not reached. An
    // equal signature replaces the stored overlay without telling anyone.
    if (before?.viewerId !== overlay.viewerId || before.signature !== overlay.signature) this.notifyWholesale()
  }

  /** Asked at each use: the views of one person never show for another. */
  setOverlayViewerProbe(viewerNow: () => string | null | undefined): void {
    this.#viewerNow = viewerNow
  }

  overlayIsCurrent(): boolean {
    // Without a probe the overlay counts as current; a probe that gives null hides it.
    return this.#overlay !== undefined && (!this.#viewerNow || this.#viewerNow() === this.#overlay.viewerId)
  }

  getOverlayViewer(): string | null {
    return this.#overlay?.viewerId ?? null
  }

  clearOverlay(): void {
    if (!this.#overlay) return
    this.#overlay = undefined
    this.notifyWholesale()
  }

  /** Takes rows that came by the way. They never replace what a read has found. */
  ingestDbRows(rows: readonly KindComponentRow[]): void {
    const touched = new Set<string>()
    for (const row of rows) {
      const known = this.#shared.get(keyOf(row))
      // A row fills a free place, or completes a known row whose source is null.
      if (!known || (known.componentSource === null && row.componentSource !== null)) {
        this.#shared.set(keyOf(row), row)
        touched.add(row.kind)
      }
      const lookup = this.#lookup(row.kind, row.platform)
      // A row that says it has a source but comes without it leaves the kind unanswered, so that
      // ensureComponent still reads it. An earlier answer keeps its time.
      if (!row.hasComponentSource || row.componentSource !== null) lookup.answeredAt ??= this.#now()
    }
    this.#versions.bump(touched)
  }

  /**
   * The rows are taken as the whole answer: what the kind had on this platform and is missing here
   * is removed, and an empty list removes all of it. Listeners are told even if nothing changed.
   */
  recordKindAnswer(kind: string, platform: string, rows: readonly KindComponentRow[] = []): void {
    this.#land(kind, platform, rows)
    this.#lookup(kind, platform).answeredAt = this.#now()
    this.#versions.bump([kind])
  }

  replaceDbRows(rows: readonly KindComponentRow[]): void {
    for (const lookup of this.#lookups.values()) {
      // A read that is under way belongs to the rows that have gone.
      lookup.sequence += 1
      lookup.reading = undefined
      lookup.cancelRetry?.()
      lookup.cancelBound?.()
    }
    // Reads under way hold their old Lookup and compare sequences with that one, so new lookups
    // can start from 0 again.
    this.#lookups.clear()
    this.#shared = new Map()
    this.ingestDbRows(rows)
    this.notifyWholesale()
  }

  /** Reads the kind's components unless they are known, being read, or wait for their next try. */
  async ensureComponent(kind: string, platform: string): Promise<void> {
    const lookup = this.#lookup(kind, platform)
    // Set before the checks below, so the time limit also runs for a kind that only waits for its
    // retry.
    this.#bound(lookup)
    if (!this.#options.loadForKind) return
    if (lookup.reading) return lookup.reading
    if (lookup.answeredAt === undefined && !this.#isHeldBack(lookup)) return this.#read(lookup)
  }

  /** All roles are read together. */
  requestComponent(kind: string, platform: string, _role?: ComponentRole): void {
    void this.ensureComponent(kind, platform)
  }

  /** Reads again what is older than this. Zero reads at once, also what was given up. */
  async refreshKind(kind: string, platform: string, maxAgeMs = FRESH_MS): Promise<void> {
    if (!this.#options.loadForKind) return
    const lookup = this.#lookup(kind, platform)
    if (maxAgeMs <= 0) {
      this.#forgetFailures(lookup)
      return this.#read(lookup)
    }
    if (lookup.reading) return lookup.reading
    const { answeredAt } = lookup
    // At the default age an answer 9,999 ms old is fresh and one of 10,000 ms is read again. A
    // kind without an answer counts as fresh while it is held back, which leaves it to its own
    // retry.
    const isFresh = answeredAt === undefined ? this.#isHeldBack(lookup) : this.#now() - answeredAt < maxAgeMs
    if (!isFresh) return this.#read(lookup)
  }

  async refresh(maxAgeMs = FRESH_MS): Promise<void> {
    const lookups = [...this.#lookups.values()]
    await Promise.all(lookups.map(({ kind, platform }) => this.refreshKind(kind, platform, maxAgeMs)))
  }

  readFailedFor(kind: string, platform: string): boolean {
    const { answeredAt, gaveUp } = this.#lookup(kind, platform)
    // gaveUp stays true after a late answer, so answeredAt has to be asked too.
    return answeredAt === undefined && gaveUp
  }

  readSettledFor(kind: string, platform: string): boolean {
    return this.#isSettled(this.#lookup(kind, platform))
  }

  hasSettledFor(kind: string, platform: string): boolean {
    return this.readSettledFor(kind, platform)
  }

  #now(): number {
    // Calls now without the options as its this.
    return (this.#options.now ?? Date.now)()
  }

  #report(message: string, fields: Readonly<Record<string, unknown>>): void {
    if (this.#options.reportError) this.#options.reportError({ source: 'content-ir', message, ...fields })
    else console.error(`[content-ir] ${message}`, fields.raw)
  }

  /**
   * Creates the entry at the first question, even from readSettledFor, so refresh also reads kinds
   * that were only asked about. The separator keeps ab with c apart from a with bc.
   */
  #lookup(kind: string, platform: string): Lookup {
    const key = `${kind}\u0001${platform}`
    const known = this.#lookups.get(key)
    if (known) return known
    const created: Lookup = { kind, platform, sequence: 0, failures: 0, isParked: false, gaveUp: false }
    this.#lookups.set(key, created)
    return created
  }

  #isSettled({ answeredAt, gaveUp }: Lookup): boolean {
    // Without a loader nothing can be waited for, so everything is settled at once.
    return !this.#options.loadForKind || answeredAt !== undefined || gaveUp
  }

  #isHeldBack({ isParked, cancelRetry, failures }: Lookup): boolean {
    // The comparison must be strict. When the third retry is due, failures is 3 and the read has
    // to go ahead; after it fails, failures is 4 and the kind is held back.
    return isParked || cancelRetry !== undefined || failures > COMPONENT_READ_RETRY_MS.length
  }

  #forgetFailures(lookup: Lookup): void {
    lookup.cancelRetry?.()
    lookup.cancelRetry = undefined
    lookup.failures = 0
    lookup.isParked = false
  }

  /** Answers whether the rows differ from those before. */
  #land(kind: string, platform: string, rows: readonly KindComponentRow[]): boolean {
    // A map keeps the last row set for a key, so reversing makes the first row of a role win.
    const landed = new Map(rows.toReversed().map((row) => [keyOf(row), row]))
    const isOfKind = (row: KindComponentRow) => row.kind === kind && row.platform === platform
    // Both lists are worked out before the map is touched; afterwards there would be no old rows
    // left to compare with.
    const gone = [...this.#shared].filter(([key, row]) => isOfKind(row) && !landed.has(key))
    const changed = [...landed].filter(([key, row]) => differs(this.#shared.get(key), row))
    for (const [key] of gone) this.#shared.delete(key)
    for (const [key, row] of landed) this.#shared.set(key, row)
    return gone.length + changed.length > 0
  }

  /**
   * A higher sequence makes any read under way outdated. Its promise is stored after #readNow has
   * begun, which works because #readNow awaits before it clears the field.
   */
  #read(lookup: Lookup): Promise<void> {
    lookup.sequence += 1
    const reading = this.#readNow(lookup, lookup.sequence)
    lookup.reading = reading
    return reading
  }

  async #readNow(lookup: Lookup, sequence: number): Promise<void> {
    const { kind, platform } = lookup
    const wasUnanswered = lookup.answeredAt === undefined
    let isChanged = false
    try {
      // Promise.try turns a loader's direct throw into a rejection. Otherwise the catch would run
      // before #read has stored the promise, and a finished read would stay marked as under way.
      const rows = await Promise.try(() => this.#options.loadForKind?.(kind, platform) ?? [])
      // An outdated read hands its callers on to the newer one, or ends with nothing if none is
      // under way.
      if (sequence !== lookup.sequence) return lookup.reading
      isChanged = this.#land(kind, platform, rows)
      lookup.answeredAt = this.#now()
      this.#forgetFailures(lookup)
      lookup.cancelBound?.()
      lookup.cancelBound = undefined
    } catch (error) {
      this.#report(`component-resolver read failed for "${kind}" (${platform}): ${messageOf(error)}`, {
        name: textFieldOf(error, 'name'),
        stack: textFieldOf(error, 'stack'),
        raw: error,
      })
      if (sequence !== lookup.sequence) return lookup.reading
      // A failed refresh of a kind that had an answer keeps the old rows and sets no retry.
      if (wasUnanswered) this.#retryLater(lookup, error)
    }
    lookup.reading = undefined
    // The end of a first read is news even when it failed or found no rows; a refresh is news only
    // if rows differ.
    if (isChanged || wasUnanswered) this.#versions.bump([kind])
  }

  #retriesAfter({ kind, platform }: Lookup, error: unknown): boolean {
    try {
      return this.#options.retriesFailedRead?.(error) ?? true
    } catch (failure) {
      const about = `"${kind}" (${platform}): ${messageOf(failure)}`
      this.#report(`component-resolver could not ask whether to retry ${about}`, { raw: failure })
      // If the question itself fails, the read counts as worth retrying.
      return true
    }
  }

  #retryLater(lookup: Lookup, error: unknown): void {
    if (!this.#retriesAfter(lookup, error)) {
      lookup.isParked = true
      return
    }
    const { kind, platform } = lookup
    // The count is raised after it is used as an index: the first failure waits 1000 ms, the third
    // 15,000, and the fourth finds no delay and waits for the network.
    const delayMs = COMPONENT_READ_RETRY_MS[lookup.failures++]
    if (delayMs === undefined) {
      // An answer may have come by another way in the meantime, so this is checked when the
      // network returns.
      whenNetworkReturns(() => lookup.answeredAt === undefined && void this.refreshKind(kind, platform, 0))
      return
    }
    lookup.cancelRetry ??= backgroundTimer(() => {
      // Cleared before the call, since a pending retry would make ensureComponent hold the read
      // back.
      lookup.cancelRetry = undefined
      void this.ensureComponent(kind, platform)
    }, delayMs)
  }

  #bound(lookup: Lookup): void {
    // One timer runs for a lookup at a time, and none starts again after it gave up.
    if (lookup.cancelBound || this.#isSettled(lookup)) return
    const { kind, platform } = lookup
    const boundMs = this.#options.lookupBoundMs ?? LOOKUP_BOUND_MS
    lookup.cancelBound = backgroundTimer(() => {
      lookup.cancelBound = undefined
      // Answers from ingestDbRows or recordKindAnswer do not cancel the timer, so it checks for
      // them here.
      if (this.#isSettled(lookup)) return
      lookup.gaveUp = true
      this.#report(
        `component-resolver: the component lookup for "${kind}" (${platform}) did not answer within ${boundMs}ms; the reader is shown the generic view until it does.`,
        { raw: { kind, platform, boundMs } },
      )
      // The read itself goes on; listeners are told so that they can ask readFailedFor and show
      // something meanwhile.
      this.#versions.bump([kind])
    }, boundMs)
  }
}
