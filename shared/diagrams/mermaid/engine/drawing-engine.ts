import { EndlessWorkError, WorkerNotLoadedError, WorkerQueue, WorkFailedError } from '@quendal/kit/worker-queue'
import { type MermaidConfiguration, type MermaidLibrary, UndrawableDiagramError } from './library'
import type { EngineRequest, EngineResult } from './requests'

/** Ordinary diagrams take a fraction of a second. */
export const DRAWING_LIMIT_MS = 10_000

const NOT_LOADED = 'The diagram renderer could not be loaded. Check your connection.'
const ENDLESS = 'This diagram never finished drawing.'
const TOO_LONG = 'This diagram is too long to draw.'

/** The page's end of the library, which reads and draws in a thread of its own. A text without end is never tried again. */
export class DrawingEngine implements MermaidLibrary {
  #config: MermaidConfiguration = {}
  readonly #endless = new Set<string>()
  readonly #queue: WorkerQueue<EngineRequest, EngineResult>

  constructor(startWorker: () => Worker) {
    this.#queue = new WorkerQueue(startWorker, DRAWING_LIMIT_MS)
  }

  initialize(config: MermaidConfiguration): void {
    this.#config = config
  }

  async parse(source: string, { suppressErrors = false } = {}): Promise<boolean> {
    try {
      await this.#ask({ source, config: this.#config })
      return true
    } catch (failure) {
      if (suppressErrors && failure instanceof WorkFailedError) return false
      throw failure
    }
  }

  async render(id: string, source: string): Promise<{ svg: string }> {
    const answer = await this.#ask({ source, config: this.#config, drawAs: id })
    if (answer.at === 'drawn') return { svg: answer.svg }
    throw new Error('The diagram renderer answered without a drawing.')
  }

  /** They are functions, which no worker can be handed. */
  registerLayoutLoaders(): never {
    throw new Error('Diagrams are drawn in a worker, which takes no further layouts.')
  }

  async #ask(request: EngineRequest): Promise<EngineResult> {
    const { source } = request
    const makeRequest = () => {
      if (this.#endless.has(source)) throw new EndlessWorkError()
      return request
    }
    try {
      return await this.#queue.ask(makeRequest, () => this.#endless.add(source))
    } catch (failure) {
      if (failure instanceof EndlessWorkError) throw new UndrawableDiagramError(ENDLESS)
      if (failure instanceof WorkerNotLoadedError) throw new Error(NOT_LOADED)
      const isTooLong = failure instanceof WorkFailedError && failure.code === 'LIMIT'
      throw isTooLong ? new UndrawableDiagramError(TOO_LONG) : failure
    }
  }
}
