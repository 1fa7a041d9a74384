import type { ElkNode } from 'elkjs/lib/elk-api'

export interface StartedEngine {
  layout(graph: ElkNode): Promise<ElkNode>
  /** Ends it, also in the middle of a run. */
  end(): void
}

/** `onBreak` is to be called when the engine has broken down, since it then never answers. */
export type StartEngine = (onBreak: (failure: Error) => void) => Promise<StartedEngine>

/** 2,000 boxes take a few seconds. What takes longer than this has most likely no end. */
const RUN_LIMIT_MS = 30_000

/**
 * The one layout engine of the page, which all canvases share. It arranges one graph after another. An engine that
 * could not load, broke down or never answered is forgotten, and the next run starts a new one.
 */
export class LayoutEngine {
  #started: Promise<StartedEngine> | undefined
  #last: Promise<unknown> = Promise.resolve()
  #onBreak = (_failure: Error): void => this.#forget()

  constructor(
    private readonly start: StartEngine,
    private readonly limitMs = RUN_LIMIT_MS,
  ) {}

  async load(): Promise<StartedEngine> {
    this.#started ??= this.start((failure) => this.#onBreak(failure))
    try {
      return await this.#started
    } catch (failure) {
      this.#forget()
      throw failure
    }
  }

  /** A run whose signal was aborted while it waited for its turn is never begun. */
  layout(graph: ElkNode, signal?: AbortSignal): Promise<ElkNode> {
    const run = this.#last.then(() => {
      signal?.throwIfAborted()
      return this.#run(graph)
    })
    // The next run doesn't care how this one ends.
    this.#last = run.catch(() => undefined)
    return run
  }

  async #run(graph: ElkNode): Promise<ElkNode> {
    const engine = await this.load()
    const answer = Promise.withResolvers<ElkNode>()
    const giveUp = (failure: Error) => {
      this.#forget()
      engine.end()
      answer.reject(failure)
    }
    const limit = setTimeout(() => giveUp(new Error('The layout engine did not answer.')), this.limitMs)
    this.#onBreak = giveUp
    engine.layout(graph).then(answer.resolve, answer.reject)
    try {
      return await answer.promise
    } finally {
      clearTimeout(limit)
      this.#onBreak = () => this.#forget()
    }
  }

  #forget(): void {
    this.#started = undefined
  }
}
