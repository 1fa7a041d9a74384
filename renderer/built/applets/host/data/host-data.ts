// The one way from an applet to its data. Which port answers depends on the source and on who looks.
import { type AppletRecord, toAppletError } from '@quendal/applets/contract'
import type { DataPort, DataPortResult } from '@quendal/data/entity'
import { lazyModule } from '@quendal/data/lazy'
import { success } from '@quendal/data/results'
import { MAY_BE_SAVED } from '@quendal/data/wire/lost-write'
import { keptAttempt } from '../kept-attempt'
import type { AppletHostRoot, OwnWrite } from '../page-hosts'
import type { HostRecord } from '../record/host-record'
import { readViewer, startGuestSession } from '../viewer'
import { ceilingRefusal, readGuestSaves, tellGuestSaves } from './guest-saves'
import type { Made } from './making'
import { targetOf } from './own-writes'
import { noSuchSource, SIGN_IN_TO_SAVE, unreachable } from './refusals'
import { type DataResolution, resolveData } from './resolution'
import { RowStreams } from './row-streams'

/** Most people save nothing into a table that is not there yet. */
const making = lazyModule(() => import('./making'))

interface HostData {
  readonly port: DataPort
  /** The next call finds out anew where the data lies. */
  reset(): void
  dispose(): void
}

export function hostData(root: AppletHostRoot, appletId: string, stored: HostRecord, isFirst: boolean): HostData {
  const { preparedReads } = root.options
  let prepared = isFirst && preparedReads?.appletId === appletId ? preparedReads : undefined

  const streams = new RowStreams((failure, stream) =>
    root.report({ ...toAppletError(failure), where: `events.on(${stream})` }),
  )
  const stopHearingWrites = root.ownWrites.subscribe((write) => streams.tellWrite(write))

  let turn = 0
  async function resolve(): Promise<DataResolution> {
    turn += 1
    const ownTurn = turn
    const resolved = await resolveData({
      root,
      appletId,
      record: stored.get,
      takePrepared(userId) {
        const taken = prepared?.userId === userId ? prepared : undefined
        if (taken) prepared = undefined
        return taken
      },
    })
    // The client was made without knowing for certain who looks, so the next attempt makes another.
    if (!resolved.isWhole) root.recordsClient.forget()
    // Followers that are connected anew read their rows again. While the viewer is unknown, each read would come back
    // here, so until then they are connected only once.
    if (ownTurn === turn && (resolved.isWhole || !streams.isConnected)) streams.connectAll(resolved)
    return resolved
  }
  // Else a member whose session could not be read once would be a visitor for as long as the page is open.
  const resolution = keptAttempt(resolve, ({ isWhole }) => isWhole)

  function resolveAnew(): void {
    resolution.forget()
    // Lists that only follow their rows ask for nothing themselves.
    if (streams.isFollowed) resolution.get().catch(() => {})
  }

  // Two first saves share one attempt. A later one finds out anew what is missing.
  const appletTables = keptAttempt(
    async (): Promise<Made<AppletRecord>> => {
      const made = await (await making.load()).makeAppletTables(root, await stored.get())
      if (made.ok) {
        stored.replace(made.data)
        resolveAnew()
      }
      return made
    },
    () => false,
  )
  const visitorTables = keptAttempt(
    async (): Promise<Made> => {
      const made = await (await making.load()).makeVisitorCopies(root, appletId)
      if (made.ok) resolveAnew()
      return made
    },
    () => false,
  )

  /** Makes what a first save needs. */
  async function readyToWrite(alias: string): Promise<Made<DataResolution>> {
    let resolved = await resolution.get()
    const kind = () => resolved.routes.get(alias)?.kind
    if (kind() === 'pending') {
      if (!(await startGuestSession(root))) return SIGN_IN_TO_SAVE
      resolved = await resolution.get()
    }
    for (const [needed, make] of [
      ['vnew', visitorTables],
      ['new', appletTables],
    ] as const) {
      if (kind() !== needed) continue
      const made = await make.get()
      if (!made.ok) return made
      resolved = await resolution.get()
    }
    return { ok: true, data: resolved }
  }

  type Ask<Data> = (port: DataPort) => Promise<DataPortResult<Data>>

  async function ask<Data>(resolved: DataResolution, alias: string, work: Ask<Data>): Promise<DataPortResult<Data>> {
    const route = resolved.routes.get(alias)
    if (route?.kind === 'unresolved') return { ok: false, error: route.refusal }
    const port = resolved.portOf(alias)
    return port ? work(port) : noSuchSource(alias)
  }

  async function reading<Data>(alias: string, work: Ask<Data>): Promise<DataPortResult<Data>> {
    try {
      return await ask(await resolution.get(), alias, work)
    } catch (failure) {
      return unreachable(failure)
    }
  }

  async function writing<Data>(
    alias: string,
    work: Ask<Data>,
    changeIn: (data: Data) => Omit<OwnWrite, 'target'>,
  ): Promise<DataPortResult<Data>> {
    try {
      const ready = await readyToWrite(alias)
      if (!ready.ok) return ready
      const answer = await ask(ready.data, alias, work)
      const target = targetOf(ready.data.routes.get(alias))
      // It may have been saved although no answer came.
      const isPossible = answer.ok || answer.error.message === MAY_BE_SAVED
      if (target !== undefined && isPossible) {
        root.ownWrites.tell({ target, ...(answer.ok ? changeIn(answer.data) : { ids: null }) })
      }
      return answer
    } catch (failure) {
      return unreachable(failure)
    }
  }

  /** Guests may save a few rows. They are told before they have none left. */
  async function withinCeiling<Data>(write: () => Promise<DataPortResult<Data>>): Promise<DataPortResult<Data>> {
    const { anonymous } = await readViewer(root)
    if (!anonymous) return write()
    const status = await readGuestSaves(root)
    if (status && status.saved >= status.ceiling) {
      root.options.onGuestSaved?.(status)
      return ceilingRefusal(status)
    }
    const answer = await write()
    await tellGuestSaves(root)
    return answer
  }

  async function sources(): ReturnType<DataPort['sources']> {
    try {
      const { ports, routes } = await resolution.get()
      const answers = await Promise.all(ports.map((port) => port.sources()))
      const refusal = answers.find((answer) => !answer.ok)
      if (refusal) return refusal
      const order = [...routes.keys()]
      const listed = answers.flatMap((answer) => (answer.ok ? answer.data : []))
      return success(listed.toSorted((one, other) => order.indexOf(one.alias) - order.indexOf(other.alias)))
    } catch (failure) {
      return unreachable(failure)
    }
  }

  const port: DataPort = {
    sources,
    columns: (alias) => reading(alias, (source) => source.columns(alias)),
    list: (alias, options, cursor) =>
      reading(alias, (source) =>
        cursor === undefined ? source.list(alias, options) : source.list(alias, options, cursor),
      ),
    get: (alias, id) => reading(alias, (source) => source.get(alias, id)),
    aggregate: (alias, question) => reading(alias, (source) => source.aggregate(alias, question)),
    create: (alias, values) =>
      writing(
        alias,
        (source) => withinCeiling(() => source.create(alias, values)),
        ({ _id }) => ({ ids: [_id] }),
      ),
    update: (alias, id, values, baseVersion) =>
      writing(
        alias,
        (source) => source.update(alias, id, values, baseVersion),
        (row) => ({ ids: [id], rows: [row] }),
      ),
    archive: (alias, id) =>
      writing(
        alias,
        (source) => source.archive(alias, id),
        () => ({ ids: [id] }),
      ),
    restore: (alias, id) =>
      writing(
        alias,
        (source) => source.restore(alias, id),
        () => ({ ids: [id] }),
      ),
    subscribe(stream, listener) {
      const stop = streams.follow(stream, listener)
      resolution.get().catch((failure) => root.report({ ...toAppletError(failure), where: `events.on(${stream})` }))
      return stop
    },
  }

  if (prepared) resolution.get().catch(() => {})
  return {
    port,
    reset() {
      appletTables.forget()
      visitorTables.forget()
      resolveAnew()
    },
    dispose() {
      stopHearingWrites()
      streams.close()
    },
  }
}
