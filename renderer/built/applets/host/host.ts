import type { AppletRecord, AppletRoute } from '@quendal/applets/contract'
import { hostData } from './data/host-data'
import { throwingErrors } from './failures'
import { hostJobs } from './jobs'
import { hostLookups } from './lookups/host-lookups'
import type { AppletHost, AppletHostRoot } from './page-hosts'
import { plainCopy } from './plain-copy'
import { surfaceNameOf } from './record/from-row'
import { hostRecord } from './record/host-record'
import { HOST_CLOSED, HostSubscriptions } from './subscriptions'
import { hostSurface } from './surface'
import { readViewer } from './viewer'

const ALREADY_OPEN = {
  code: 'invalid_argument',
  message: 'This Applet is already open around this place.',
  retryable: false,
}

/** The hosts around one, from the outermost. */
type Around = readonly { readonly appletId: string }[]

function navigationOf({ options: { nav }, hosts }: AppletHostRoot) {
  const current = () => throwingErrors<AppletRoute>(async () => nav.current())
  return {
    current,
    go: (path: string) =>
      throwingErrors(async () => {
        await nav.go(path)
        if (nav.subscribe) return
        const route = await nav.current()
        for (const host of [...hosts.values()]) host.emit('nav', route)
      }),
  }
}

export function makeAppletHost(root: AppletHostRoot, appletId: string, hostId: string, around: Around): AppletHost {
  const { options, hosts } = root
  const isFirst = around.length === 0
  const stored = hostRecord(root, appletId)
  const { agents } = options
  let children = 0

  const data = hostData(root, appletId, stored, isFirst)
  const subscriptions = new HostSubscriptions((stream, tell) => {
    if (stream.startsWith('rows:')) return data.port.subscribe(stream, tell)
    return stream.startsWith('run:') ? agents.events.on(stream, tell) : undefined
  }, root.mintId)
  const record = () => throwingErrors<AppletRecord>(stored.get)
  const intelligence = hostJobs({ root, appletId, record })
  const { emit } = subscriptions
  const nav = navigationOf(root)
  const surface = hostSurface({
    root,
    host: { appletId, hostId, emit, nav, data: data.port, intelligence },
    record,
  })

  const host: AppletHost = {
    kind: 'platform',
    appletId,
    hostId,
    viewer: () => throwingErrors(() => readViewer(root)),
    record: async () => plainCopy(await record()) as AppletRecord,
    async child(childId) {
      if (!hosts.has(hostId)) throw HOST_CLOSED
      const line = [...around, { appletId }]
      // An applet that shows itself would never stop.
      if (line.some((one) => one.appletId === childId)) throw ALREADY_OPEN
      children += 1
      const child = makeAppletHost(root, childId, `${hostId}/${childId}#${children}`, line)
      return { hostId: child.hostId }
    },
    ...hostLookups(root, appletId, record),
    data: data.port,
    intelligence,
    surface,
    nav,
    events: {
      on: (stream) => throwingErrors(() => subscriptions.on(stream)),
      off: subscriptions.off,
    },
    reportError: root.report,
    receive: subscriptions.receive,
    forHost: (id) => hosts.get(id) ?? null,
    surfaceName: surfaceNameOf(appletId),
    emit,
    hasSubscriber: subscriptions.hasSubscriber,
    resetData: data.reset,
    dispose() {
      subscriptions.close()
      surface.dispose()
      data.dispose()
      hosts.delete(hostId)
      if (isFirst) root.close()
    },
  }
  hosts.set(hostId, host)
  return host
}
