/*
 * Turns a request to load into one published snapshot. `load` aborts the load before it, forgets
 * the cached person and runs the new one: find the person, resolve the organization, then adopt
 * the result or fall back on an earlier choice. The abort signal is checked after these waits, so
 * an abandoned load ends without publishing. A failed read shows in the snapshot and does not
 * reject. `underWay` and `lastReadyAt` are read from outside to join a load or to keep a refresh
 * gap.
 */
import { fieldOf } from '@quendal/kit/unknown-value'
import { CUSTODY_UNAVAILABLE_CODE } from '../../custody/unavailable'
import { getPerson, invalidatePerson } from '../../session/person'
import { messageOfFailure } from '../memberships'
import type { SnapshotPublisher } from './publisher'
import { type LoadSources, type Resolution, resolveOrganization } from './read'
import {
  IDLE_ORGANIZATION_SNAPSHOT,
  knownOf,
  type OrganizationSnapshot,
  organizationInUse,
  SIGNED_OUT,
  workingIn,
} from './snapshot'
import { earlierChoice } from './unchecked'

/** How long the context stays `resolving` while custody is unavailable, which usually lasts only a moment. */
export const CUSTODY_PATIENCE_MS = 12_000

/** Runs the loads of a context. The latest request wins: an abandoned load publishes nothing more. */
export class OrganizationLoader {
  underWay: Promise<OrganizationSnapshot> | undefined
  lastReadyAt = Number.NEGATIVE_INFINITY
  readonly #sources: LoadSources
  readonly #snapshots: SnapshotPublisher
  #latest = new AbortController()

  constructor(sources: LoadSources, snapshots: SnapshotPublisher) {
    this.#sources = sources
    this.#snapshots = snapshots
  }

  /**
   * Also used without a new load, when the person switches or signs out. The promise already
   * handed out still settles, with the snapshot current at that time.
   */
  abandon(): void {
    this.#latest.abort()
    this.underWay = undefined
  }

  load(): Promise<OrganizationSnapshot> {
    if (this.#snapshots.closed) return Promise.resolve(this.#snapshots.current)
    this.abandon()
    this.#latest = new AbortController()
    const { signal } = this.#latest
    invalidatePerson(this.#sources.client)
    // Noted before the load publishes anything, so that a listener that asks for a refresh joins this load.
    const { promise, resolve, reject } = Promise.withResolvers<OrganizationSnapshot>()
    this.underWay = promise
    this.#run(signal)
      .finally(() => {
        // After an abort `underWay` may already belong to a newer load, which must not be wiped.
        if (!signal.aborted) this.underWay = undefined
      })
      .then(() => resolve(this.#snapshots.current), reject)
    return promise
  }

  async #run(signal: AbortSignal): Promise<void> {
    const { client, held, clearStaleHeld } = this.#sources
    const before = this.#snapshots.lastSettled
    let userId: string | undefined
    try {
      this.#snapshots.amend({ status: 'resolving', error: null })
      userId = (await getPerson(client))?.id
      signal.throwIfAborted()
      if (!userId) return this.#snapshots.publish(SIGNED_OUT)

      const heldBefore = clearStaleHeld ? held.read(userId) : null
      const previous = knownOf(before, userId)
      const resolution = await resolveOrganization(this.#sources, userId, previous, () => signal.throwIfAborted())
      signal.throwIfAborted()
      const isStale = heldBefore !== null && !resolution.memberships.some(({ id }) => id === heldBefore)
      // Read a second time because another choice may have been held during the load: if CORE was
      // stale but BETA is held by now, BETA stays.
      if (isStale && held.read(userId) === heldBefore) held.clear()
      this.#adopt(userId, resolution, previous)
    } catch (failure) {
      if (!signal.aborted) await this.#fail(failure, knownOf(before, userId), userId, signal)
    }
  }

  #adopt(userId: string, { choice, ...standing }: Resolution, previous: OrganizationSnapshot): void {
    if (!choice) {
      this.#snapshots.publish({ ...IDLE_ORGANIZATION_SNAPSHOT, status: 'none', userId, error: 'no-memberships' })
      return
    }
    const { held, holdResolved = true, link, onLapse, cached } = this.#sources
    const { organization, rung, outcome } = choice
    // Written before the snapshot is published, so a listener that reads the held choice finds the
    // new one.
    if (holdResolved) held.write(userId, organization.id)
    if (outcome && outcome.kind !== 'no-link') link?.onDecision?.(outcome)
    this.#snapshots.publish({ status: 'ready', userId, ...workingIn(organization, rung), ...standing, error: null })
    const was = organizationInUse(previous)
    // A lapse means that the former organization is gone from the memberships. A choice that
    // merely moved, say from CORE to ACME while both remain, is not reported.
    if (was && !standing.memberships.some(({ id }) => id === was.id)) onLapse?.({ was, now: organization })
    this.lastReadyAt = Date.now()
    // The cache only serves later loads, so it does not matter now when it cannot be written.
    const keep = async () => cached?.write(userId, { ...standing, organizationId: organization.id })
    keep().catch(() => {})
  }

  async #fail(failure: unknown, previous: OrganizationSnapshot, userId: string | undefined, signal: AbortSignal) {
    const error = messageOfFailure(failure)
    const earlier = await earlierChoice(this.#sources, previous, userId)
    // Looking for the earlier choice takes time, and a newer load or a switch may have come in
    // between.
    if (signal.aborted) return
    const showError = () =>
      this.#snapshots.publish({ ...knownOf(this.#snapshots.current, userId), status: 'error', error })
    if (earlier) {
      this.#snapshots.publish({ ...earlier, status: 'unchecked', error })
    } else if (fieldOf(failure, 'code') === CUSTODY_UNAVAILABLE_CODE) {
      // The load itself ends here while the snapshot still says `resolving`; those who wait for a
      // settled one go on waiting. The next abort cancels the timer, so a later success is not
      // overwritten by this error.
      const patience = setTimeout(showError, CUSTODY_PATIENCE_MS)
      signal.addEventListener('abort', () => clearTimeout(patience))
    } else {
      showError()
    }
  }
}
