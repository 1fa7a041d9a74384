import { appletRefusal } from '@quendal/applets/contract'
import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import { dbOverHost } from '@quendal/data/connection/host-clients'
import { createEntityRealtime } from '@quendal/data/entity'
import { createListeners } from '@quendal/kit/listeners'
import { makeAppletHost } from './host'
import { keptAttempt } from './kept-attempt'
import type { AppletHostOptions } from './options'
import type { AppletHost, AppletHostRoot } from './page-hosts'
import { makeRecordsClient } from './records-client'
import { attemptGuestSession, forgetViewer, readKnownViewer } from './viewer'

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
