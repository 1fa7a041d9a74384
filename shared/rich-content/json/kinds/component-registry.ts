/*
 * Resolves which component draws a kind, from entries bundled with the page and rows read from the
 * tables. A demand first starts a sync of the person's own views, then the base class reads the
 * kind through `#loadForKind`, in batches. If no output row comes back and nothing else resolves,
 * a second, bounded look at those views follows, and the kind stays unsettled until it ends. A
 * refused read is noted and repeated when a session is ready. Kinds go through `componentKindOf`
 * first, so reads, subscriptions and versions of tables meet under one name. A change of person
 * clears the rows and this bookkeeping.
 */
import { onPersonChange } from '@quendal/auth/custody/person-change'
import {
  COMPONENT_ROLES,
  type CompiledEntry,
  type ComponentResolution,
  ComponentResolver,
  type ComponentRole,
} from '@quendal/content-ir/components'
import { isTableKindSlug } from '@quendal/content-ir/kind-slugs'
import { createBatchedReader, hasSession, readKindComponents, whenSessionReady } from '@quendal/content-ir/reads'
import { getPackageKindRegistry } from '@quendal/content-ir/registry'
import {
  GENERIC_STRUCTURED_COMPONENT_KEY,
  type KindComponentRow,
  TABLE_KIND_COMPONENT,
} from '@quendal/content-ir/tables/component-rows'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { globalSlot } from '@quendal/kit/global-slot'
import { messageOf } from '@quendal/kit/message-of'
import { captureRichContentError, reportKindComponentIncident } from '@quendal/rich-content/diagnostics'
import { hasKindDataClient, isAccessRefusalError } from '@quendal/rich-content/kinds/data'
import { warnHostMissing } from '../../host'
import { installKindRegistryDebug } from './registry-debug'

export const MISS_REREAD_BOUND_MS = 8000
/**
 * Counted for each kind; an answered read or a change of person starts the count anew. With three
 * waits, a kind that keeps being refused is read four times: once at first and three times after a
 * wait.
 */
const SESSION_WAIT_MAX = 3

/**
 * Only the type is imported here; the module itself is loaded in `#makeOverlay`.
 */
type Overlay = ReturnType<typeof import('@quendal/content-ir/overlay')['createKindComponentOverlay']>

/** The components that came with the page. */
function compiledComponentEntries(): CompiledEntry[] {
  // Every definition gets the generic input component. One with a `legacyBlockType` also gets that
  // as its output component, so it yields two entries instead of one.
  const common = { platform: 'web', source: 'bundled', config: {} } as const
  return getPackageKindRegistry()
    .listCompiledDefinitions()
    .flatMap(({ kind, legacyBlockType }) => [
      ...(legacyBlockType ? [{ ...common, kind, role: 'output', componentKey: legacyBlockType }] : []),
      { ...common, kind, role: 'input', componentKey: GENERIC_STRUCTURED_COMPONENT_KEY },
    ])
}

/**
 * Joins platform and kind into one key, as in "web", separator, "recipe". Neither part may contain
 * it, since the key is cut apart again at this character.
 */
const SEPARATOR = '\0'

/** Kinds that are asked for together are one read for each platform. */
const componentRowReader = createBatchedReader<readonly KindComponentRow[]>(async (keys) => {
  const pairs = keys.map((key) => key.split(SEPARATOR) as [platform: string, kind: string])
  // The keys for "recipe" and "note" on "web" become one read with both kinds. If the read of one
  // platform fails, the whole batch fails.
  const reads = [...Map.groupBy(pairs, ([platform]) => platform)].map(async ([platform, ofPlatform]) => {
    const found = await readKindComponents(
      ofPlatform.map(([, kind]) => kind),
      platform,
    )
    // A kind without rows gets an empty list, so each key that was asked for has an answer.
    return ofPlatform.map(([, kind]) => [platform + SEPARATOR + kind, found.get(kind) ?? []] as const)
  })
  return new Map((await Promise.all(reads)).flat())
}, [])

const DISPATCHABLE_ROLES: readonly string[] = COMPONENT_ROLES
/**
 * Held for the module and keyed by kind and role without the platform, so the same role on a
 * second platform isn't told again.
 */
const reportedRoles = new Set<string>()

/** Without the roles that this build doesn't know: taken for a view, such a row could hide the kind's real one. */
const dispatchableRows = (rows: readonly KindComponentRow[]): KindComponentRow[] =>
  rows.filter((row) => {
    if (DISPATCHABLE_ROLES.includes(row.role)) return true
    reportUndispatchableRole(row)
    return false
  })

function reportUndispatchableRole({ kind, role, componentKey, platform }: KindComponentRow): void {
  const key = `${kind}${SEPARATOR}${role}`
  if (reportedRoles.has(key)) return
  reportedRoles.add(key)
  const message = `[content-ir] kind_component role "${role}" is not routable by this build — the row for kind "${kind}" (component_key "${componentKey}", platform "${platform}") is IGNORED. It is not taken as an output component: a role of unknown meaning would collide with the kind's real output row under one key, and the order of reading alone would decide which one draws. A new role needs the role list of the content-IR package widened and its dispatch written.`
  console.error(message)
  captureRichContentError({
    source: 'content-ir',
    relation: kind,
    message,
    callSite: 'ComponentRegistry.dispatchableRows',
    hint: 'content_ir.kind_component.role was widened ahead of the rendering consumer.',
    raw: { role, kind, componentKey, platform },
  })
}

/** The kinds of all tables share one component. */
const componentKindOf = (kind: string) => (isTableKindSlug(kind) ? TABLE_KIND_COMPONENT : kind)

/** Whether components can be read at all; if not, that is said once. */
function canRead(): boolean {
  if (hasKindDataClient()) return true
  warnHostMissing('kindDataClient', 'kind components resolve from the compiled floor only (no kind_component rows)')
  return false
}

/** Knows which component draws a kind, for the JSON viewer. A read that was refused is no answer: it waits for a session. */
export class ComponentRegistry extends ComponentResolver {
  #isDemanded = false
  /**
   * Kept as a promise, so that calls during loading share one overlay. It outlives a change of
   * person.
   */
  #overlay: Promise<Overlay> | undefined
  /** Of each kind without a view, the second look for one of the person's own; null once it has ended. */
  readonly #missRereads = new Map<string, Promise<void> | null>()
  /**
   * Holds the names that `componentKindOf` gives, which is why `wasRefused` maps its argument
   * before it looks.
   */
  readonly #refusedKinds = new Set<string>()
  readonly #sessionWaits = new Map<string, number>()
  /** Another one for each person of the page. */
  #person = {}

  constructor() {
    super({
      compiledEntries: compiledComponentEntries,
      compiledStamp: () => getPackageKindRegistry().getCompiledStamp(),
      loadForKind: (kind, platform) => this.#loadForKind(kind, platform),
      // A refusal without a session isn't retried by the base class, as it would be refused again;
      // `#noteRefusal` arranges a later read instead. Any other failure may be retried, and so may
      // a refusal while there is a session.
      retriesFailedRead: (error) => hasSession() || !isAccessRefusalError(error),
      reportError: captureRichContentError,
    })
    onPersonChange(() => this.#forgetPerson())
  }

  /** What one person's organization has says nothing of the next one's. */
  #forgetPerson(): void {
    // A new object is equal to no earlier one, so a read still under way can tell by comparison
    // that its person has gone.
    this.#person = {}
    this.#refusedKinds.clear()
    this.#sessionWaits.clear()
    this.forgetMissRereads()
    super.replaceDbRows([])
  }

  /**
   * Arrow members keep their `this` when they are passed on without the registry.
   */
  hasBeenDemanded = (): boolean => this.#isDemanded
  wasRefused = (kind: string): boolean => this.#refusedKinds.has(componentKindOf(kind))
  /**
   * A second look that is still running finds its entry gone and ends without telling anyone. The
   * kind may then be looked for again.
   */
  forgetMissRereads = (): void => this.#missRereads.clear()

  #demand(): void {
    this.#isDemanded = true
    // It has told its failure itself, and the next demand tries again.
    this.syncOverlay().catch(() => undefined)
  }

  /**
   * The order matters: the read inside the base call is what enters a second look into the map, so
   * the map is asked only afterwards. The promise therefore also covers that look, which is
   * bounded. An entry that is null or absent is no wait.
   */
  override async ensureComponent(kind: string, platform: string): Promise<void> {
    this.#demand()
    if (!canRead()) return
    const known = componentKindOf(kind)
    await super.ensureComponent(known, platform)
    await this.#missRereads.get(known)
  }

  override async refreshKind(kind: string, platform: string, maxAgeMs?: number): Promise<void> {
    this.#demand()
    if (!canRead()) return
    const known = componentKindOf(kind)
    await super.refreshKind(known, platform, maxAgeMs)
    await this.#missRereads.get(known)
  }

  /**
   * Unlike the two methods above, this doesn't wait for the second looks that its reads may start.
   */
  override refresh(maxAgeMs?: number): Promise<void> {
    this.#demand()
    return super.refresh(maxAgeMs)
  }

  refreshKindComponents = (maxAgeMs?: number): Promise<void> => this.refresh(maxAgeMs)

  override resolve(kind: string, platform: string, role: ComponentRole): ComponentResolution | null {
    return super.resolve(componentKindOf(kind), platform, role)
  }

  override resolveShared(kind: string, platform: string, role: ComponentRole): ComponentResolution | null {
    return super.resolveShared(componentKindOf(kind), platform, role)
  }

  /**
   * Must map the kind just as the reads do: `bumpKind` is called with the mapped name, and a
   * listener under a table's own slug would never hear of it.
   */
  override subscribeKind(kind: string, listener: () => void): () => void {
    return super.subscribeKind(componentKindOf(kind), listener)
  }

  override getKindVersion(kind: string): number {
    return super.getKindVersion(componentKindOf(kind))
  }

  override hasSettledFor(kind: string, platform: string): boolean {
    // Without a client no row will ever come, so what is known now is final.
    if (!canRead()) return true
    const known = componentKindOf(kind)
    // A running second look is a promise and keeps the kind unsettled; null, for one that has
    // ended, doesn't.
    return !this.#missRereads.get(known) && super.hasSettledFor(known, platform)
  }

  override readFailedFor(kind: string, platform: string): boolean {
    return canRead() && super.readFailedFor(componentKindOf(kind), platform)
  }

  override ingestDbRows(rows: readonly KindComponentRow[]): void {
    super.ingestDbRows(dispatchableRows(rows))
  }

  override replaceDbRows(rows: readonly KindComponentRow[]): void {
    super.replaceDbRows(dispatchableRows(rows))
  }

  /** Reads the views of the person's own, by force also what is known of them, and their organizations anew if asked. */
  async syncOverlay(force = false, rereadOrganizations = false): Promise<void> {
    // A failed load is forgotten so that the next call loads again. A failed `sync` leaves the
    // loaded overlay in place.
    this.#overlay ??= this.#makeOverlay().catch((failure: unknown) => {
      this.#overlay = undefined
      throw failure
    })
    const overlay = await this.#overlay
    await overlay.sync(force, rereadOrganizations)
  }

  async #makeOverlay(): Promise<Overlay> {
    const { createKindComponentOverlay } = await loadWithRecovery(() => import('@quendal/content-ir/overlay'))
    return createKindComponentOverlay(this, {
      reportError: (message, raw) =>
        captureRichContentError({ source: 'content-ir', message, callSite: 'ComponentRegistry.overlay', raw }),
    })
  }

  async #loadForKind(kind: string, platform: string): Promise<readonly KindComponentRow[]> {
    // Taken before the read, to be compared with the person who is there when it ends.
    const person = this.#person
    try {
      const rows = dispatchableRows(await componentRowReader.overtake(platform + SEPARATOR + kind))
      // The marks of the present person are left alone, since this answer was meant for the one
      // before.
      if (person !== this.#person) return rows
      this.#refusedKinds.delete(kind)
      this.#sessionWaits.delete(kind)
      // Rows in other roles don't count: a kind with only an input row is still without a view.
      if (!rows.some(({ role }) => role === 'output')) this.#rereadOverlayOnMiss(kind, platform)
      return rows
    } catch (failure) {
      // That the last person was refused says nothing of the next one.
      if (person === this.#person && isAccessRefusalError(failure)) this.#noteRefusal(kind, platform, failure)
      // Thrown on so that the base class sees a failed read and not an empty answer.
      throw failure
    }
  }

  /** A view of the person's own may be newer than what was read of them. */
  #rereadOverlayOnMiss(kind: string, platform: string): void {
    // An ended look is kept as null and still counts here, so a kind gets only one until the looks
    // are forgotten. A kind that a bundled component already draws needs none.
    if (this.#missRereads.has(kind) || this.resolve(kind, platform, 'output')) return
    const bound = Promise.withResolvers<void>()
    // Bounds the wait, not the sync: whichever ends first settles the kind, and a slow sync goes
    // on in the background.
    const timer = setTimeout(bound.resolve, MISS_REREAD_BOUND_MS)
    // Without an answer the kind has no view of the person's own, as far as one can tell.
    const synced = this.syncOverlay(true, true).catch(() => undefined)
    const reread: Promise<void> = Promise.race([synced, bound.promise]).then(() => {
      clearTimeout(timer)
      // The entry is gone or another one after `forgetMissRereads`, and an outdated look must not
      // settle the kind. `reread` is already assigned here, because a `then` callback runs later
      // than the code that registers it.
      if (this.#missRereads.get(kind) !== reread) return
      // Set before anyone is told, so that a listener that asks `hasSettledFor` at once no longer
      // finds the look running.
      this.#missRereads.set(kind, null)
      this.bumpKind(kind)
      this.notifyChanged()
    })
    this.#missRereads.set(kind, reread)
  }

  #noteRefusal(kind: string, platform: string, failure: unknown): void {
    // Marked ahead of the check on waiting below, so the kind counts as refused even when no
    // further read is planned.
    this.#refusedKinds.add(kind)
    const reason = messageOf(failure)
    captureRichContentError({
      source: 'content-ir',
      relation: kind,
      message: `[content-ir] the component read for kind "${kind}" (${platform}) was REFUSED, not answered: ${reason}. This is a signed-in door and the request carried no session, so it says nothing about whether the rows exist. Readers see the platform's bundled component until a session attaches and the read retries (DD-215b).`,
      callSite: 'ComponentRegistry.noteRefusal',
      raw: { kind, platform, refused: true },
    })
    reportKindComponentIncident({
      kind,
      errorType: 'component_read_refused',
      platform,
      role: 'output',
      message: `The reader was shown the platform's bundled component for "${kind}" because this organization's component row could not be READ: ${reason}. This is a refusal, not a missing component — the row may well exist.`,
    })
    const waits = this.#sessionWaits.get(kind) ?? 0
    // With a session there is nothing to wait for. Otherwise the counts 0, 1 and 2 each register
    // one more wait, and at 3 it ends.
    if (hasSession() || waits >= SESSION_WAIT_MAX) return
    this.#sessionWaits.set(kind, waits + 1)
    // Goes through `refreshKind` with an age of 0 to get a fresh read; if that is refused too, it
    // comes back here with the higher count.
    whenSessionReady(() => void this.refreshKind(kind, platform, 0))
  }

  /** What is known of a kind, for whoever looks for a fault. */
  debugSnapshot(kind: string | null) {
    // An empty string is treated like null: the members about one kind are then null, while the
    // rest still describes the registry.
    const known = kind || null
    const inRole = (role: ComponentRole) => {
      const found = known && this.resolve(known, 'web', role)
      if (!found) return null
      const { componentKey, resolvedBy, source, isActive, hasComponentSource, componentSource, updatedAt } = found
      // Only the length of the source is given, not its text.
      const bodyLength = componentSource?.length ?? 0
      return { componentKey, resolvedBy, source, isActive, hasComponentSource, bodyLength, updatedAt }
    }
    return {
      kind: known,
      at: new Date().toISOString(),
      output: inRole('output'),
      input: inRole('input'),
      loading: inRole('loading'),
      compiledFloor: known && this.hasCompiled(componentKindOf(known), 'web', 'output'),
      version: this.getVersion(),
      kindVersion: known && this.getKindVersion(known),
      settled: known && this.hasSettledFor(known, 'web'),
      hasBeenDemanded: this.#isDemanded,
      wasRefused: known && this.wasRefused(known),
      refusedKinds: [...this.#refusedKinds],
    }
  }
}

/**
 * Made at the first call and kept under a fixed name, so that callers share one set of rows, looks
 * and waits.
 */
export const getComponentRegistry = (): ComponentRegistry =>
  globalSlot('quendal.rich-content.component-registry', () => {
    const registry = new ComponentRegistry()
    installKindRegistryDebug(registry)
    return registry
  })
