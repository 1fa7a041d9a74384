import { ageOf } from '@quendal/kit/time-since'
import { invalidatePerson } from '../../session/person'
import { adminSeatOrganization } from '../admin-seat'
import { NoActiveOrganizationError, NotAMemberError } from '../errors'
import { defaultHeldOrganization } from '../held'
import { isOrganizationForbidden, type OrganizationAdmission, organizationAdmissionOf } from '../refusals'
import { Favourites } from './favourites'
import { followSession } from './follow-session'
import { OrganizationLoader } from './loader'
import type { OrganizationContextOptions } from './options'
import { SnapshotPublisher } from './publisher'
import { type OrganizationSnapshot, organizationInUse, workingIn } from './snapshot'

const ERROR_RETRY_GAP_MS = 5_000
const REFUSAL_RECHECK_GAP_MS = 30_000

/** A page's one store of the organization in which the person works. Its members need no `this`. */
export interface OrganizationContext {
  snapshot(): OrganizationSnapshot
  /** The listener is told of every new snapshot. Returns the function that removes it. */
  subscribe(listener: () => void): () => void
  /** Starts a load. A failed read does not reject: it shows in the snapshot. */
  load(): Promise<OrganizationSnapshot>
  /** The snapshot once no load is under way. It starts the first load, and tries a failed one again. */
  settled(): Promise<OrganizationSnapshot>
  /** The organization to act in; null unless the snapshot is `ready` or `unchecked`. */
  current(): string | null
  /** Like `load`, but joins a load under way and keeps the refresh gap. */
  refresh(options?: { readonly force?: boolean }): Promise<OrganizationSnapshot>
  setStartup(organizationId: string): Promise<void>
  setFavourite(organizationId: string, on: boolean): Promise<void>
  readFavourites(): Promise<readonly string[]>
  /** The given id, else the organization to act in. Throws `NoActiveOrganizationError` when there is none. */
  ensureOrgId(organizationId?: string | null): Promise<string>
  /** Throws `NotAMemberError`. When the account's record of the switch fails, that is thrown and the switch stands. */
  switchTo(organizationId: string): Promise<void>
  /** Chooses anew when a refused request says that the organization no longer admits the person. */
  handleRefusal(status: number, body: unknown): Promise<OrganizationAdmission | null>
  dispose(): void
}

/** Makes a function that returns true at most once in every gap. */
function onceEvery(gapMs: number): () => boolean {
  let lastAt = Number.NEGATIVE_INFINITY
  return () => {
    if (ageOf(lastAt) < gapMs) return false
    lastAt = Date.now()
    return true
  }
}

function whyNone({ status, error }: OrganizationSnapshot): NoActiveOrganizationError {
  if (status === 'error') return new NoActiveOrganizationError('unreadable', error)
  return new NoActiveOrganizationError(error === 'signed-out' ? 'signed-out' : 'no-memberships')
}

export function createOrganizationContext(options: OrganizationContextOptions): OrganizationContext {
  const { client, held = defaultHeldOrganization(), refreshGapMs = 0, autoLoad = true } = options
  const database = Promise.resolve(options.database)
  // Without a database every load fails and says so. Until the first load nobody handles the rejection.
  database.catch(() => {})
  const sources = { ...options, held, database }
  const snapshots = new SnapshotPublisher(() => options.bootstrapGate?.markResolved())
  const loader = new OrganizationLoader(sources, snapshots)
  const favourites = new Favourites(snapshots, database)
  const mayRetryError = onceEvery(ERROR_RETRY_GAP_MS)
  const mayRecheckRefusal = onceEvery(options.refusalRecheckGapMs ?? REFUSAL_RECHECK_GAP_MS)
  const stopFollowing = followSession(sources, snapshots, loader)

  function settled(): Promise<OrganizationSnapshot> {
    const { status } = snapshots.current
    if (status === 'idle' || (status === 'error' && !loader.underWay && mayRetryError())) void loader.load()
    return snapshots.resolved()
  }

  function organizationToActIn(snapshot: OrganizationSnapshot): string | null {
    const working = organizationInUse(snapshot)
    if (!working) return null
    const seat = adminSeatOrganization(options.adminSeat?.())
    return seat && snapshot.memberships.some(({ id }) => id === seat.id) ? seat.id : working.id
  }

  if (autoLoad) void loader.load()

  return {
    snapshot: () => snapshots.current,
    subscribe: (listener) => snapshots.subscribe(listener),
    load: () => loader.load(),
    settled,
    current: () => organizationToActIn(snapshots.current),
    async refresh({ force = false } = {}) {
      if (!force && refreshGapMs > 0 && ageOf(loader.lastReadyAt) < refreshGapMs) return snapshots.current
      return loader.underWay ?? loader.load()
    },
    async setStartup(organizationId) {
      const { userId } = await settled()
      await (await database).setStartupOrganization(organizationId)
      if (snapshots.current.userId === userId) snapshots.amend({ startupOrganizationId: organizationId })
    },
    async setFavourite(organizationId, on) {
      await settled()
      return favourites.set(organizationId, on)
    },
    async readFavourites() {
      await settled()
      return favourites.read()
    },
    async ensureOrgId(given) {
      if (given) return given
      const snapshot = await settled()
      const organizationId = organizationToActIn(snapshot)
      if (!organizationId) throw whyNone(snapshot)
      return organizationId
    },
    async switchTo(organizationId) {
      await settled()
      const { userId, memberships } = snapshots.current
      const organization = memberships.find(({ id }) => id === organizationId)
      if (!userId || !organization) throw new NotAMemberError(organizationId)
      // This may throw. A load under way is abandoned only afterwards, so that it can still settle the snapshot.
      held.write(userId, organizationId)
      loader.abandon()
      invalidatePerson(client)
      options.onSwitch?.(userId, organizationId)
      snapshots.amend({ status: 'ready', ...workingIn(organization, 'switched'), error: null })
      await (await database).setLastActiveOrganization(organizationId)
    },
    async handleRefusal(status, body) {
      const admission =
        organizationAdmissionOf(status, body) ??
        (isOrganizationForbidden(body) && mayRecheckRefusal() ? 'lapsed' : null)
      if (admission === 'lapsed') {
        if (snapshots.current.userId) held.clear()
        await loader.load()
      }
      return admission
    },
    dispose() {
      loader.abandon()
      stopFollowing()
      snapshots.close()
    },
  }
}

/** The organization to act in, for a caller that can do without one. It waits for a settled snapshot. */
export async function workingOrganizationOf(
  context: Pick<OrganizationContext, 'settled' | 'current'>,
): Promise<{ readonly organizationId: string } | undefined> {
  await context.settled()
  const organizationId = context.current()
  return organizationId ? { organizationId } : undefined
}
