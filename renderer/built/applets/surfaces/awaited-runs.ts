import { type AppletResult, appletRefusal, toAppletError } from '@quendal/applets/contract'
import { fieldOf } from '@quendal/kit/unknown-value'

type Pending = Map<string, (result: AppletResult) => void>

/** Pages answer in whatever form their authors have written. */
function resultOf(answer: unknown): AppletResult {
  if (fieldOf(answer, 'ok') === true) return { ok: true, data: fieldOf(answer, 'data') }
  const error = fieldOf(answer, 'error')
  return { ok: false, error: toAppletError(error ?? 'The page answered without a result.', 'action_failed') }
}

/** The runs that one surface has handed to its page. All surfaces share the list, since any page may answer. */
export class AwaitedRuns {
  readonly #own = new Set<string>()

  constructor(private readonly pending: Pending) {}

  wait(runId: string): Promise<AppletResult> {
    const { promise, resolve } = Promise.withResolvers<AppletResult>()
    this.#own.add(runId)
    this.pending.set(runId, (result) => {
      this.#own.delete(runId)
      resolve(result)
    })
    return promise
  }

  /** False when nobody waits for this run. */
  complete(runId: string, answer: unknown): boolean {
    const settle = this.pending.get(runId)
    this.pending.delete(runId)
    settle?.(resultOf(answer))
    return settle !== undefined
  }

  dispose(): void {
    for (const runId of [...this.#own]) {
      this.complete(runId, appletRefusal('host_disposed', 'This page closed before the action finished.'))
    }
  }
}
