// Keeps the lists of one port live: which organizations they join, and where their notices go.

import { onPersonChange } from '@quendal/auth/custody/person-change'
import { listen } from '@quendal/kit/listeners'
import { lazyModule } from '../../lazy'
import type { RecordsResult } from '../../types'
import type { EntityClient } from '../client'
import { ENTITY_LOG } from '../log'
import type { OpLedger } from '../op-ledger'
import { type EntityListener, type EntityRealtime, sendsLiveUpdates } from '../realtime'
import { chooseLiveOrganizations } from './choose-organizations'
import type { RowsEvent } from './contract'
import { type SharedRead, sharedRead } from './shared-read'
import type { EntitySource } from './source'

const DEFAULT_CAP = 20
/**
 * Waits between tries to read the memberships. Once all four are used up, no further try is
 * planned until something else, such as a person change, makes the list choose again.
 */
const RETRY_DELAYS_MS = [1000, 5000, 15_000, 60_000]

const changeNotices = lazyModule(() => import('../../changes/notices'))
type ChangeNotices = NonNullable<typeof changeNotices.loaded>

interface LiveListsHost {
  readonly client: EntityClient
  readonly realtime: EntityRealtime | undefined
  readonly opLedger: OpLedger
  activeOrganizationId(): string | null
}

/**
 * Objects are ruled out before `Number`, since `Number([])` is 0 and would quietly join nothing.
 * Null does count as 0 and `"2"` as 2, while -1 falls back to the default.
 */
function capOf(knob: RecordsResult<unknown>): number {
  const isReadable = knob.ok && (knob.data === null || typeof knob.data !== 'object')
  const cap = isReadable ? Number(knob.data) : Number.NaN
  if (Number.isFinite(cap) && cap >= 0) return cap
  console.warn(
    `${ENTITY_LOG} knob entity_data.realtime_max_org_topics did not resolve; joining at most ${DEFAULT_CAP} organizations.`,
  )
  return DEFAULT_CAP
}

/**
 * Nobody waits for this, so a failure to load or tell is logged and never reaches the list's own
 * handler.
 */
function tellPage(token: string, tell: (notices: ChangeNotices) => Promise<unknown>): void {
  const complaint = `${ENTITY_LOG} a ${token} change could not be handed to the page's change listener`
  changeNotices
    .load()
    .then(tell)
    .catch((failure) => console.error(complaint, failure))
}

export class LiveLists {
  readonly #members: SharedRead<RecordsResult<string[]>>
  readonly #warned = new Set<string>()
  /**
   * Read once for the port and shared by its lists, fallback included, so a bad knob warns once.
   */
  #cap: Promise<number> | undefined

  constructor(private readonly host: LiveListsHost) {
    this.#members = sharedRead(async () => {
      const result = await host.client.memberOrganizations()
      if (!result.ok) {
        console.warn(`${ENTITY_LOG} Could not read your organizations for live updates: ${result.error.message}`)
      }
      return result
    })
  }

  subscribe(source: EntitySource, handler: (event: RowsEvent) => void): () => void {
    const { realtime } = this.host
    const { token } = source.declared
    if (!realtime) {
      return this.#notLive('', "This host bound no realtime layer, so other people's changes appear on the next read.")
    }
    if (!sendsLiveUpdates(token)) {
      const words = `"${token}" sends no live updates, so the "${source.alias}" list is not live: other people's changes appear on the next read.`
      return this.#notLive(token, words)
    }
    tellPage(token, (notices) => notices.startChangeNotices())
    return this.#follow(realtime, source, handler)
  }

  /**
   * Warns once for each subject, however many lists subscribe, and hands back a stop function that
   * does nothing.
   */
  #notLive(about: string, words: string): () => void {
    if (!this.#warned.has(about)) console.warn(`${ENTITY_LOG} ${words}`)
    this.#warned.add(about)
    return () => {}
  }

  /** Null while the person's organizations cannot be read. */
  async #choose(source: EntitySource): Promise<string[] | null> {
    const { client, activeOrganizationId } = this.host
    const bound = source.declared.organizationId
    const members = await this.#members.read()
    if (!members.ok) return null
    // A bound source joins its own organization or nothing, and the cap plays no part.
    if (bound) return members.data.includes(bound) ? [bound] : []
    this.#cap ??= client.knob('realtime_max_org_topics', activeOrganizationId()).then(capOf)
    const cap = await this.#cap
    return chooseLiveOrganizations({
      members: members.data,
      active: activeOrganizationId(),
      shown: source.shownOrganizations(),
      cap,
    })
  }

  /**
   * Keeps one subscription in step with the organizations chosen. A newly shown organization, a
   * person change, a lost channel or a retry leads to `decide`, which chooses afresh and hands the
   * choice to `join`.
   */
  #follow(realtime: EntityRealtime, source: EntitySource, handler: (event: RowsEvent) => void): () => void {
    const { token } = source.declared
    const delays = [...RETRY_DELAYS_MS]
    let retry: ReturnType<typeof setTimeout> | undefined
    let joined = { ids: '', stop() {} }
    // True from a notice until its ids are passed on, so `join` can tell whether a switch might
    // lose some.
    let isGathering = false
    let isStopped = false

    const listener: EntityListener = {
      rows(ids) {
        isGathering = false
        // The handler gets a copy, so it cannot change the ids that the realtime layer holds. Null
        // passes through and means that everything is to be read again.
        handler({ ids: ids && [...ids] })
        if (!ids) tellPage(token, (notices) => notices.rereadWholeType(token))
      },
      notice: (notice) => {
        isGathering = true
        tellPage(token, (notices) => notices.noticeArrived(notice, { ledger: this.host.opLedger }))
      },
      // The person may have left the organization.
      lost: () => {
        // Without this, `decide` would find the cached memberships and choose from the same
        // organizations again.
        this.#members.forget()
        decide()
      },
    }

    function retryLater() {
      // While a retry is pending, another failure neither starts a second timer nor uses up a
      // delay.
      const delay = retry === undefined ? delays.shift() : undefined
      if (delay === undefined) return
      retry = setTimeout(() => {
        retry = undefined
        decide()
      }, delay)
    }

    function join(organizationIds: string[]) {
      // A successful read restores the full set of waits for the next failure.
      delays.splice(0, delays.length, ...RETRY_DELAYS_MS)
      const before = joined
      // An unchanged choice, in the same order, keeps the running subscription.
      if (organizationIds.join() === before.ids) return
      // The new subscription begins before the old one ends, so that the channels that both watch stay open.
      joined = { ids: organizationIds.join(), stop: realtime.subscribe({ token, organizationIds }, listener) }
      before.stop()
      // The old one may have gathered ids that nobody has been told of, so everything is read again.
      if (isGathering) listener.rows(null)
    }

    const decide = () => {
      // The choice may arrive after the list was stopped, and joining then would leave a
      // subscription that nothing ends.
      this.#choose(source)
        .then((choice) => isStopped || (choice ? join(choice) : retryLater()))
        .catch((failure) => console.error(`${ENTITY_LOG} the "${source.alias}" list could not go live`, failure))
    }

    const stops = [listen(source.newOrganizationListeners, decide), onPersonChange(decide)]
    decide()
    return () => {
      isStopped = true
      clearTimeout(retry)
      for (const stop of stops) stop()
      joined.stop()
    }
  }
}
