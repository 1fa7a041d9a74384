/*
 * Keeps what a page knows of its kinds, and reads schemas, presentations and table kinds on
 * request. A request goes through requestSchema, which turns it away or passes it to the schema
 * read or the table read. A read that has started ends in arrive, unless the kind's facts were
 * replaced meanwhile. The facts object of a kind is the shared state: its flags and times decide
 * whether a new read may start. Without a data client, requests wait for the host's loader, or the
 * kind is settled as absent. getPackageKindRegistry hands out one registry, kept in a global slot.
 */
import { globalSlot } from '@quendal/kit/global-slot'
import { messageOf } from '@quendal/kit/message-of'
import { ageOf } from '@quendal/kit/time-since'
import { textFieldOf } from '@quendal/kit/unknown-value'
import {
  awaitHostLoader,
  isHostLoaderSettled,
  readHostCapability,
  subscribeHost,
  warnHostMissing,
} from '@quendal/rich-content/host'
import { hasKindDataClient } from '@quendal/rich-content/kinds/data'
import { isTableKindSlug, TABLE_KIND_PREFIX } from '../kind-slugs'
import { createBatchedReader, readKindSchemas, readPresentations } from '../reads'
import type { KindSchema } from '../schema'
import type { KindSchemaAndMeta } from '../tables'
import { KindArrivals } from './kind-arrivals'
import type { KindSchemaState, TableKindSource } from './kind-definition'
import type { KindFacts, KindView, Presentation } from './known-kinds'
import { TableHolds } from './table-holds'

/**
 * A kind found missing 10 seconds ago is not read again on request; one missed 15 seconds ago or
 * more is.
 */
const SCHEMA_MISS_WINDOW_MS = 15_000
/**
 * Gives a request for the schema this long to come first, since its answer can carry the
 * presentation too.
 */
const PRESENTATION_SCHEMA_DELAY_MS = 150
/**
 * A table read less than this long ago counts as fresh, unless invalidateTableKind clears its
 * time.
 */
const TABLE_KIND_REREAD_MS = 30_000

/**
 * A schema with a root counts even when its fields are empty; one with neither, such as { fields:
 * {} }, does not.
 */
const hasFields = (schema: KindSchema | null | undefined): boolean =>
  Boolean(schema && (schema.root || Object.keys(schema.fields).length > 0))

/** Knows the kinds of a page, and reads what it doesn't know when somebody asks. */
export class PackageKindRegistry extends KindArrivals {
  /**
   * Kinds whose fieldless schema has been reported. Nothing is taken out again, so each is
   * reported once per registry.
   */
  readonly #fieldless = new Set<string>()
  readonly #tables = new TableHolds(this)
  readonly #schemas = createBatchedReader<KindSchemaAndMeta | null>(readKindSchemas, null)
  readonly #presentations = createBatchedReader<unknown>(readPresentations, null)
  #isDemanded = false
  #tableSource: Promise<TableKindSource> | undefined
  #hearsTables = false

  /**
   * The holds keep their counts and listeners here and only leave their channels. The sync after
   * the next successful table read joins them again.
   */
  protected override forgetPerson(): void {
    this.#tables.forgetPerson()
    super.forgetPerson()
  }

  /**
   * Turns true with the first requestSchema, ensureWarm or refresh and stays so. As an arrow
   * function it can be handed on without losing its registry.
   */
  hasBeenDemanded = (): boolean => this.#isDemanded

  /** Asking starts the read. */
  schemaState(kind: string): KindSchemaState {
    // The order matters: a schema at hand wins over a recorded failure or miss, so a compiled kind
    // stays 'loaded' when a later read fails.
    if (this.getSchema(kind)) return 'loaded'
    const facts = this.of(kind)
    if (facts.outcome) return facts.outcome
    if (facts.missedAt !== undefined) return 'absent'
    if (hasKindDataClient()) {
      // The read starts in a microtask, so asking for the state changes nothing during the
      // caller's own run. Several calls before then may queue several requests; the first sets
      // isInFlight and the others are turned away.
      if (!facts.isInFlight) queueMicrotask(() => this.requestSchema(kind))
      return 'pending'
    }
    // With no client, the kind stays open only as long as the host's loader may still bring one.
    return isHostLoaderSettled() ? 'absent' : 'pending'
  }

  whenSchemaSettled(kind: string): Promise<KindSchemaState> {
    const state = this.schemaState(kind)
    if (state !== 'pending') return Promise.resolve(state)
    return new Promise((resolve) => {
      const look = () => {
        const now = this.schemaState(kind)
        if (now === 'pending') return
        for (const stop of stops) stop()
        resolve(now)
      }
      // Both are needed: the kind's own arrival settles a read, while a change of the host can
      // settle a kind for which no read could start.
      const stops = [this.subscribeKind(kind, look), subscribeHost(look)]
    })
  }

  getDeclaredPresentation(kind: string): Presentation {
    const { presentation } = this.of(kind)
    // Undefined means that nobody has answered yet, null that there is none. Callers get null for
    // both, but only undefined starts a request.
    if (presentation === undefined) this.requestPresentation(kind)
    return presentation ?? null
  }

  async requestPresentation(kind: string): Promise<void> {
    const facts = this.of(kind)
    if (facts.isPresentationAsked || isTableKindSlug(kind) || !hasKindDataClient()) return
    // Stays set after a successful read, so an answer of null is not asked for again. A failed
    // read clears it below, and refresh does too.
    facts.isPresentationAsked = true
    // The definition has been read already and won't bring the presentation any more, so it is
    // read by itself.
    if (facts.isAnswered) {
      try {
        const presentation = await this.#presentations.overtake(kind)
        // If the kind's facts were replaced during the read, the answer belongs to the old ones
        // and is dropped.
        if (this.of(kind) === facts) this.setDeclaredPresentation(kind, presentation)
      } catch (failure) {
        if (this.of(kind) !== facts) return
        facts.isPresentationAsked = false
        this.report(kind, `kind-registry could not read the presentation of "${kind}": ${messageOf(failure)}`, {
          callSite: 'PackageKindRegistry.requestPresentation',
          raw: failure,
        })
      }
      return
    }
    // A read of the definition brings the presentation along.
    if (facts.isInFlight) return
    setTimeout(() => {
      // The facts are fetched anew, because the kind may have been answered, or its facts
      // replaced, during the delay.
      const { isAnswered, isInFlight, presentation } = this.of(kind)
      if (!isAnswered && !isInFlight && presentation === undefined) this.requestSchema(kind)
    }, PRESENTATION_SCHEMA_DELAY_MS)
  }

  /** What the reader of values takes its schemas from. */
  readonly resolver = {
    // Looking up a schema here starts no read; the reader has to call request for that.
    get: (kind: string): KindSchema | undefined => this.getSchema(kind),
    request: (kind: string): void => this.requestSchema(kind),
  }

  async ensureWarm(): Promise<void> {
    this.#isDemanded = true
    if (hasKindDataClient()) return
    const loader = awaitHostLoader()
    if (loader) {
      // The loader may or may not have brought a client, so everything is checked again once it is
      // done.
      await loader
      return this.ensureWarm()
    }
    warnHostMissing(
      'kindDataClient',
      'only compiled kinds are known (no database client was passed to registerKindHost; database-defined kinds show the stand-in)',
    )
  }

  requestSchema(kind: string): void {
    this.#isDemanded = true
    const facts = this.of(kind)
    // A read that has failed is tried again at a time of its own.
    if (facts.failures > 0) return
    if (isTableKindSlug(kind)) {
      void this.#readTable(kind)
      return
    }
    // A definition that came from content_ir has already replaced the compiled one, so there is
    // nothing more to read.
    if (facts.isInFlight || this.getDefinition(kind)?.schemaSource === 'content_ir') return
    if (!hasKindDataClient()) {
      this.#requestWithoutClient(kind)
      return
    }
    // schemaState answers 'absent' for a missed kind without asking again, so a new attempt needs
    // a request after the window has passed.
    if (facts.missedAt !== undefined && ageOf(facts.missedAt) < SCHEMA_MISS_WINDOW_MS) return
    facts.missedAt = undefined
    void this.#readSchema(kind)
  }

  #requestWithoutClient(kind: string): void {
    const loader = awaitHostLoader()
    if (loader) {
      void loader.then(() => this.requestSchema(kind))
      return
    }
    void this.ensureWarm()
    const facts = this.of(kind)
    if (this.getSchema(kind) || facts.outcome) return
    // Set at once, so that further requests stop at the check above and queue no second arrival.
    // Listeners hear of it in a microtask, and only if no schema or other outcome has come by
    // then.
    facts.outcome = 'absent'
    queueMicrotask(() => {
      if (!this.getSchema(kind) && facts.outcome === 'absent') this.arrive(kind, null)
    })
  }

  /**
   * Clears what would turn the request away: the failures, the running read and the miss. The time
   * of a table read stays, so a table read less than 30 seconds ago is still not read again.
   */
  retrySchema(kind: string): void {
    const facts = this.of(kind)
    this.forgetFailure(facts)
    facts.isInFlight = false
    facts.missedAt = undefined
    this.requestSchema(kind)
  }

  /** Reads again what was missing or has failed. */
  async refresh(): Promise<void> {
    this.#isDemanded = true
    if (!hasKindDataClient()) return this.ensureWarm()
    // Works on a copy, because the calls in the loop may change the facts while it runs.
    for (const [kind, facts] of [...this.facts]) {
      if (facts.missedAt !== undefined) facts.outcome = undefined
      if (facts.missedAt !== undefined || facts.outcome === 'failed' || facts.failures > 0) this.retrySchema(kind)
      // Only presentations that somebody has asked for are asked for again.
      if (facts.isPresentationAsked) {
        facts.isPresentationAsked = false
        void this.requestPresentation(kind)
      }
    }
    this.versions.bumpVersion()
  }

  /**
   * Skips the checks of requestSchema for failures and recent misses. A table kind still passes
   * the checks of its own read.
   */
  protected read(kind: string): Promise<void> {
    return isTableKindSlug(kind) ? this.#readTable(kind) : this.#readSchema(kind)
  }

  async #readSchema(kind: string): Promise<void> {
    const facts = this.of(kind)
    // Set before the first await, so a second request in the same turn already sees the read.
    facts.isInFlight = true
    const stopBound = this.bound(kind, facts)
    try {
      const found = await this.#schemas.overtake(kind)
      if (this.of(kind) !== facts) return
      this.forgetFailure(facts)
      if (found) this.#learn(kind, found)
      const schema = this.#take(kind, found)
      // A compiled schema counts as a result here: a kind is missed only if neither the read nor
      // the registry has a schema.
      if (!schema) facts.missedAt = Date.now()
      this.arrive(kind, schema ?? null)
    } catch (failure) {
      if (this.of(kind) !== facts) return
      this.report(kind, `kind-registry cold fetch failed for "${kind}": ${messageOf(failure)}`, {
        name: textFieldOf(failure, 'name'),
        stack: textFieldOf(failure, 'stack'),
        raw: failure,
      })
      this.holdFailedRead(kind, failure)
      this.arrive(kind, null, 'failed')
    } finally {
      stopBound()
      facts.isInFlight = false
    }
  }

  #learn(kind: string, found: KindSchemaAndMeta): void {
    this.of(kind).isAnswered = true
    this.setDeclaredLoadingComponent(kind, found.loadingComponent)
    this.setEmittedJsonSchema(kind, found.emittedJsonSchema)
    this.setKindLabel(kind, found.label)
    // An answer without this key says nothing about the presentation, so what is known of it
    // stays.
    if ('presentation' in found) this.setDeclaredPresentation(kind, found.presentation)
  }

  /** Answers the schema that holds from now on. */
  #take(kind: string, found: KindSchemaAndMeta | null): KindSchema | undefined {
    const current = this.getSchema(kind)
    if (!found?.schema) return current
    // A found schema with no root and no fields does not replace a current one that has some. If
    // the current one is empty too, the found one is taken.
    if (!hasFields(found.schema) && hasFields(current)) {
      this.#reportFieldless(kind)
      return current
    }
    this.upsertDefinition({
      kind,
      schema: found.schema,
      schemaSource: 'content_ir',
      tier: this.getDefinition(kind)?.tier ?? 'cold',
      loadingComponent: found.loadingComponent,
    })
    return found.schema
  }

  #reportFieldless(kind: string): void {
    if (this.#fieldless.has(kind)) return
    this.#fieldless.add(kind)
    this.report(
      kind,
      `[content-ir] schema adapter returned an unusable fieldless override for "${kind}" — keeping the compiled schema so the kind still parses.`,
      {
        operation: 'select',
        callSite: 'PackageKindRegistry.requestSchema',
        raw: { kind, recovery: 'compiled_schema_retained' },
      },
    )
  }

  holdTableKind(kind: string, onRecords?: (change: unknown) => void): () => void {
    // Other kinds get a release that does nothing, so callers needn't tell them apart.
    return isTableKindSlug(kind) ? this.#tables.hold(kind, onRecords) : () => {}
  }

  invalidateTableKind(kind: string): void {
    const facts = this.of(kind)
    facts.tableReadAt = undefined
    // If a read is running, the request below is turned away. This flag makes that read start
    // another one when it ends.
    facts.isTableOutdated = true
    this.forgetFailure(facts)
    this.requestSchema(kind)
  }

  /** Null while the host has none. */
  loadTableSource(): Promise<TableKindSource> | null {
    if (this.#tableSource) return this.#tableSource
    const load = readHostCapability('loadTableKindSource')
    if (!load) return null
    // Callers share one promise while it loads and afterwards. Promise.try also turns a
    // synchronous throw of the loader into a rejection.
    this.#tableSource = Promise.try(load).catch((failure: unknown) => {
      // The next read of a table loads it again.
      this.#tableSource = undefined
      throw failure
    })
    return this.#tableSource
  }

  async #readTable(kind: string): Promise<void> {
    const facts = this.of(kind)
    if (facts.isInFlight) return
    if (facts.tableReadAt !== undefined && ageOf(facts.tableReadAt) < TABLE_KIND_REREAD_MS) return
    const loading = this.loadTableSource()
    if (!loading) {
      const sentence = 'table kinds (table:<uuid>) cannot be read in this host; they show the stand-in'
      warnHostMissing('loadTableKindSource', sentence)
      this.arrive(kind, null, 'failed')
      return
    }
    facts.isInFlight = true
    // Cleared before the read, so that a flag found afterwards can only come from a change during
    // it.
    facts.isTableOutdated = false
    const stopBound = this.bound(kind, facts)
    try {
      const source = await loading
      // Listening begins before the table is read, so a change during the read is not lost.
      this.#hearTables(source)
      const found = await source.readTableKind(kind, kind.slice(TABLE_KIND_PREFIX.length))
      if (this.of(kind) !== facts) return
      facts.tableReadAt = Date.now()
      this.forgetFailure(facts)
      this.#takeTable(kind, facts, found)
    } catch (failure) {
      if (this.of(kind) !== facts) return
      this.report(kind, `kind-registry could not read table kind "${kind}": ${messageOf(failure)}`, {
        callSite: 'PackageKindRegistry.requestTableKind',
        raw: failure,
      })
      this.holdFailedRead(kind, failure)
      this.arrive(kind, null, 'failed')
    } finally {
      stopBound()
      facts.isInFlight = false
    }
    // The table has changed while it was being read.
    if (facts.isTableOutdated) this.invalidateTableKind(kind)
  }

  #takeTable(kind: string, facts: KindFacts, found: Awaited<ReturnType<TableKindSource['readTableKind']>>): void {
    const base = {
      kind,
      schemaSource: 'table',
      tier: 'cold',
      legacyBlockType: 'platform_record',
      artifact: { canvasType: 'kind_value' },
    } as const
    const known = this.getDefinition(kind)
    const { facet } = found
    if (!found.ok) {
      facts.tableFacts = undefined
      // A repeated refusal with the same reason leaves the definition alone. A new one keeps the
      // last known name if the facet has none.
      if (known?.table?.refusal !== facet.refusal) {
        this.upsertDefinition({
          ...base,
          schema: null,
          table: { ...facet, name: facet.name ?? known?.table?.name ?? null },
        })
      }
      this.arrive(kind, null)
      return
    }
    facts.tableFacts = found.facts
    // Without a stamp nobody knows whether the structure is still the same.
    const isSame = known?.schema && !known.table?.refusal && facet.stamp && known.table?.stamp === facet.stamp
    // With stamp 'a' both known and found, the definition stays. With 'a' and 'b', or no stamp at
    // all, it is written anew.
    if (!isSame) this.upsertDefinition({ ...base, schema: found.schema, table: facet })
    // Comes after the definition is written, because sync takes the organization and the table ids
    // from it.
    void this.#tables.sync(kind)
    this.arrive(kind, found.schema)
  }

  #hearTables(source: TableKindSource): void {
    if (this.#hearsTables) return
    this.#hearsTables = true
    source.hearTableStructure((tableId) => {
      // Collected before anything is invalidated, since that clears tableReadAt. Kinds neither
      // read nor being read are left out; they have nothing outdated.
      const read = [...this.facts].flatMap(([kind, { tableReadAt, isInFlight }]) =>
        tableReadAt !== undefined || (isInFlight && isTableKindSlug(kind)) ? [kind] : [],
      )
      // A null id stands for all tables, so each collected kind is read again.
      for (const kind of read)
        if (tableId === null || kind === TABLE_KIND_PREFIX + tableId) this.invalidateTableKind(kind)
    })
  }
}

interface RegistrySlot {
  registry?: PackageKindRegistry
}

const slot = () => globalSlot('quendal.rich-content.kind-registry', (): RegistrySlot => ({}))

export function getPackageKindRegistry(): PackageKindRegistry {
  const page = slot()
  // Made on the first call and kept in the slot, so later callers share its facts and reads.
  page.registry ??= new PackageKindRegistry()
  return page.registry
}

/** Without making a registry where there is none. */
export const getRegisteredKindView = (kind: string): KindView | undefined => slot().registry?.getView(kind)
