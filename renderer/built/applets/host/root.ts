import { type AppletReport, type AppletResult, appletRefusal } from '@quendal/applets/contract'
import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import type { Db } from '@quendal/data/connection/db'
import { dbOverHost } from '@quendal/data/connection/host-clients'
import { createEntityRealtime, type EntityRealtime } from '@quendal/data/entity'
import { createListeners, type Listeners } from '@quendal/kit/listeners'
import type { RecordsClient } from '@quendal/records/client'
import type { OwnWrite } from './data/own-writes'
import { type AppletHost, makeAppletHost } from './host'
import { type KeptAttempt, keptAttempt } from './kept-attempt'
import type { AppletHostOptions } from './options'
import { makeRecordsClient } from './records-client'
import { attemptGuestSession, forgetViewer, type KnownViewer, readKnownViewer } from './viewer'

/** What all hosts of a page share. */
export interface AppletHostRoot {
  readonly options: AppletHostOptions
  readonly db: Db
  /** The live hosts, by their ids, in the order in which they were made. */
  readonly hosts: Map<string, AppletHost>
  /** The runs of page actions that wait for their pages. */
  readonly pending: Map<string, (result: AppletResult) => void>
  /** Told of every write that an applet has made, also by another host of the page. */
  readonly ownWrites: Listeners<[OwnWrite]>
  readonly knownViewer: KeptAttempt<KnownViewer>
  readonly recordsClient: KeptAttempt<RecordsClient>
  /** True once there is a guest session, which then lasts as long as the page. */
  readonly guestSession: KeptAttempt<boolean>
  guestOrganizationId: string | null
  guestOpenReported: boolean
  entityRealtime(): EntityRealtime
  mintId(prefix: string): string
  /** A failing reporter costs nobody anything. */
  report(report: AppletReport): void
  /** Ends all that the page's hosts have together. */
  close(): void
}

const CLOSED = appletRefusal('host_disposed', 'The page closed before the action finished.')

/** Makes the host of the applet that a page opens. Disposing it disposes every host inside it. */
export function createAppletHostRoot(options: AppletHostOptions): AppletHost {
  let entityRealtime = options.records?.entityRealtime
  const stopNavigation = options.nav.subscribe?.((route) => {
    for (const host of [...root.hosts.values()]) host.emit('nav', route)
  })
  const root: AppletHostRoot = {
    options,
    db: dbOverHost(options.client),
    hosts: new Map(),
    pending: new Map(),
    ownWrites: createListeners("[applets] a host could not take another one's write"),
    knownViewer: keptAttempt(
      () => readKnownViewer(root),
      ({ isWhole }) => isWhole,
    ),
    recordsClient: keptAttempt(() => makeRecordsClient(root)),
    guestSession: keptAttempt(
      () => attemptGuestSession(root),
      (isThere) => isThere,
    ),
    guestOrganizationId: null,
    guestOpenReported: false,
    entityRealtime: () => (entityRealtime ??= createEntityRealtime()),
    mintId: (prefix) => `${prefix}-${crypto.randomUUID()}`,
    report(report) {
      try {
        options.reportError(report)
      } catch (failure) {
        console.error(`[applets] the report of ${report.where} failed`, report, failure)
      }
    },
    close() {
      for (const host of [...root.hosts.values()]) host.dispose()
      stopNavigation?.()
      for (const settle of [...root.pending.values()]) settle(CLOSED)
      root.pending.clear()
    },
  }
  forgetOnPersonChange(root, forgetViewer)
  return makeAppletHost(root, options.appletId, `platform:${options.appletId}`, [])
}
