// The surface of one applet: its actions, and the named values that applet code shares with the page.
import {
  type ActionCaller,
  type ActionOptions,
  type ActionResult,
  type AppletResult,
  appletRefusal,
  toAppletError,
} from '@quendal/applets/contract'
import { refusalOfOutdated } from '@quendal/applets/jobs/outdated-press'
import { valueStreamOf } from '@quendal/applets/kit/values/value-stream'
import type { FlatSurfaceAction } from '@quendal/kit/actions'
import { capture } from '@quendal/kit/actions/capture'
import { underOneKey } from '../actions/run-keys'
import { runSurfaceAction } from '../actions/run-surface-action'
import { plainCopy } from '../host/plain-copy'
import type { PageActionDispatcher, SurfaceController, SurfaceControllerOptions } from '../host/ports'
import { AwaitedRuns } from './awaited-runs'
import { type ChainAnswer, loadSurfaceChain } from './chain'
import { cachedSurfaceChain } from './chain-cache'
import { readLiveValue } from './read-live-value'

interface Mounted {
  readonly mountId: string
  readonly name: string
  chain: ChainAnswer
}

/** The server knows more actions than surfaces declare. It says whether there is one of this name. */
const catalogueAction = (name: string): FlatSurfaceAction => ({
  name,
  category: 'catalog',
  declaredOn: '',
  source: 'catalog',
  runs: 'server',
  triggeredBy: ['person'],
})

export function createSurfaceController(options: SurfaceControllerOptions): SurfaceController {
  const { client, ports, emit, live, seedValues, surfaceName, maxDepth, mintId, records } = options
  const values = new Map<string, unknown>()
  const awaited = new AwaitedRuns(options.pending)
  let mounted: Mounted | undefined
  let isDisposed = false

  const noteFailure = (failure: unknown, stage: string, detail: Readonly<Record<string, string>> = {}) =>
    capture(ports, failure, { ...detail, stage: `surface.${stage}` })

  async function loadChain(name: string, force: boolean): Promise<ChainAnswer> {
    const organizationIds = await options.organizationIds().catch(() => null)
    const key = JSON.stringify([name, organizationIds?.toSorted() ?? null, maxDepth ?? null])
    return cachedSurfaceChain(client, key, force, () =>
      loadSurfaceChain(client, name, {
        ...(maxDepth !== undefined && { maxDepth }),
        organizationIds: organizationIds ?? [],
      }),
    )
  }

  async function chainInUse({ force = false } = {}): Promise<ChainAnswer> {
    if (mounted && !force) return mounted.chain
    const name = mounted?.name ?? surfaceName
    if (!name) return appletRefusal('not_mounted', 'No surface is mounted here yet.')
    const chain = await loadChain(name, force)
    if (chain.ok && mounted?.name === name) mounted.chain = chain
    return chain
  }

  async function findAction(name: string, by: ActionCaller): Promise<AppletResult<FlatSurfaceAction>> {
    const isMeant = (action: FlatSurfaceAction) => action.name === name
    const known = await chainInUse()
    // It may have been declared since.
    const chain = known.ok && known.data.some(isMeant) ? known : await chainInUse({ force: true })
    const action = chain.ok ? chain.data.find(isMeant) : undefined
    if (action) return { ok: true, data: action }
    if (by === 'person' && ports.serverActions) return { ok: true, data: catalogueAction(name) }
    return chain.ok ? appletRefusal('action_not_found', `This page has no action named "${name}".`) : chain
  }

  function store(name: string, value: unknown): void {
    const copy = plainCopy(value)
    if (copy === undefined && value !== undefined) {
      noteFailure(new Error(`The value "${name}" cannot be copied.`), 'setValue', { name })
      return
    }
    values.set(name, copy)
    const stream = valueStreamOf(name)
    try {
      emit(stream, plainCopy(copy))
    } catch (failure) {
      noteFailure(failure, 'emit', { stream })
    }
  }

  /** For a host that names no page of its own. */
  const dispatchHere: PageActionDispatcher = async (action, input, { runId, by }) => {
    if (isDisposed) return appletRefusal('host_disposed', 'This page closed, so the action did not run.')
    const outcome = awaited.wait(runId)
    const isHeard = emit('actions', { action, input, runId, by })
    if (!isHeard) awaited.complete(runId, appletRefusal('action_unhandled', `No page is open to run "${action}".`))
    return outcome
  }

  async function run(
    action: FlatSurfaceAction,
    input: unknown,
    by: ActionCaller,
    { into, idempotencyKey, confirm }: ActionOptions,
    pressedAt: number,
  ): Promise<ActionResult> {
    const read = (what: 'viewerId' | 'organizationId') =>
      options[what]().catch((failure) => {
        noteFailure(failure, what)
        return null
      })
    const [viewerId, organizationId] = await Promise.all([read('viewerId'), read('organizationId')])
    const outdated = refusalOfOutdated(pressedAt)
    if (outdated) return outdated
    const deed = [viewerId, organizationId, surfaceName, action.name, input, into]
    const server = ports.serverActions && underOneKey(ports.serverActions, client, deed)
    const result = await runSurfaceAction(
      action,
      input,
      by,
      {
        ...ports,
        ...(server && { serverActions: server }),
        pageActions: { dispatch: options.pageActions ?? dispatchHere },
      },
      {
        ...{ runId: mintId('act'), viewerId, into, records },
        ...(idempotencyKey !== undefined && { idempotencyKey }),
        ...(confirm && { confirm }),
      },
    )
    // A result that could not be saved is asked for again, without acting anew.
    if (result.ok || result.error.code !== 'into_refused') server?.settle()
    return result
  }

  const controller: SurfaceController = {
    async mount(name) {
      try {
        const chain = await loadChain(name, false)
        if (!chain.ok) return chain
        const seeds = await seedValues?.().catch((failure) => noteFailure(failure, 'seedValues', { surface: name }))
        for (const [seed, value] of Object.entries(seeds ?? {})) {
          if (!values.has(seed)) values.set(seed, plainCopy(value))
        }
        const mountId = mintId('mount')
        mounted = { mountId, name, chain }
        return { ok: true, data: { mountId } }
      } catch (failure) {
        return { ok: false, error: toAppletError(failure) }
      }
    },
    async unmount(mountId) {
      if (mounted?.mountId === mountId) mounted = undefined
    },
    async getValue(name) {
      if (values.has(name) || !live || !mounted) return plainCopy(values.get(name))
      try {
        const snapshot = live.readFor(mounted.name)
        return snapshot ? plainCopy(readLiveValue(snapshot, name)) : undefined
      } catch (failure) {
        noteFailure(failure, 'live', { name })
        return undefined
      }
    },
    async setValue(name, value) {
      store(name, value)
    },
    async listActions() {
      try {
        const chain = await chainInUse()
        if (chain.ok) return plainCopy(chain.data) ?? []
        noteFailure(chain.error, 'listActions')
      } catch (failure) {
        noteFailure(failure, 'listActions')
      }
      return []
    },
    async runAction(name, input, by, runOptions = {}) {
      const pressedAt = Date.now()
      try {
        const action = await findAction(name, by)
        if (!action.ok) return action
        const result = await run(action.data, input, by, runOptions, pressedAt)
        const { updatesValue } = action.data
        if (result.ok && updatesValue) await (options.storeValue ?? controller.setValue)(updatesValue, result.data)
        return result
      } catch (failure) {
        return { ok: false, error: toAppletError(failure) }
      }
    },
    async completeAction(runId, result) {
      if (awaited.complete(runId, result)) return
      const why = 'already answered, never routed here, or the page closed'
      noteFailure(new Error(`completeAction for run "${runId}", which is not waiting (${why}).`), 'completeAction', {
        runId,
      })
    },
    async awaitPageAction(runId) {
      if (isDisposed) return appletRefusal('host_disposed', 'This page has closed.')
      return awaited.wait(runId)
    },
    dispose() {
      isDisposed = true
      awaited.dispose()
      mounted = undefined
      values.clear()
    },
  }
  return controller
}
