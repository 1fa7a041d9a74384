import type { OrvekTransport } from '@quendal/backend/transport'
import type { PageConnection } from '@quendal/data/page/connect-page'
import type { RunEngine } from '@quendal/intelligence/engine'
import type { EngineAnswer } from '@quendal/intelligence/engine/starts'
import { loadedOnce } from '@quendal/intelligence/loaded-once'
import type { RunHandle } from '@quendal/intelligence/run'
import type { AdoptRequest } from '@quendal/intelligence/start/adopt'
import type { StartRequest } from '@quendal/intelligence/start/request'
import type { EngineRun } from './followed-run'

/** A run that the service has taken. */
interface StartedRun extends EngineRun {
  readonly conversationId: string | null
  readonly organizationId: string | null
}

/** Starts runs on the page's run engine, which loads with the first. */
export interface RunEngineStarter {
  start(request: StartRequest): Promise<StartedRun>
  answer(request: EngineAnswer): Promise<StartedRun>
  /** Reads a run again that began before, until the signal is aborted. */
  join(request: AdoptRequest, signal: AbortSignal): Promise<StartedRun>
}

interface RunEngineStarterOptions {
  readonly transport: OrvekTransport
  readonly onChangeReceipt?: PageConnection['onChangeReceipt']
  /** Where runs belong that name no organization. Without it, to none. */
  organization?(): string | null
}

const startedRun = (run: RunHandle): StartedRun => ({
  requestId: run.requestId,
  conversationId: run.conversationId,
  organizationId: run.organizationId || null,
  message: run.message,
  result: run.result(),
})

export function runEngineStarter({
  transport,
  onChangeReceipt,
  organization = () => null,
}: RunEngineStarterOptions): RunEngineStarter {
  const load = loadedOnce(async () => {
    const { createRunEngine } = await import('@quendal/intelligence/engine')
    return createRunEngine({
      transport,
      context: () => ({ userId: null, organizationId: organization(), visitor: true }),
      // The engine notices a silent stream, and does not join it again: whoever shows the run does that, and says so
      // meanwhile.
      followDrops: { rejoinDelaysMs: [] },
      ...(onChangeReceipt && { onChangeReceipt }),
    })
  })
  // A job is no turn of a chat that another message could hold up, so it starts at once.
  const begun = async (work: (engine: RunEngine) => Promise<unknown>) =>
    startedRun((await work(await load())) as RunHandle)
  return {
    start: (request) => begun((engine) => engine.start(request)),
    answer: (request) => begun((engine) => engine.answer(request)),
    join: (request, signal) =>
      begun(async (engine) => {
        const run = await engine.adopt(request)
        const leave = () => run.release(request.viewerId)
        if (signal.aborted) leave()
        else signal.addEventListener('abort', leave, { once: true })
        return run
      }),
  }
}
