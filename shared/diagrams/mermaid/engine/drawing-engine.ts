import { isChunkLoadFailure } from '@quendal/kit/chunk-loading'
import { type MermaidConfiguration, type MermaidLibrary, UndrawableDiagramError } from './library'
import type { EngineAnswer, EngineRequest, NumberedAnswer, NumberedRequest } from './requests'

/** Ordinary diagrams take a fraction of a second. */
export const DRAWING_LIMIT_MS = 10_000
const LOADING_LIMIT_MS = 30_000

const NOT_LOADED = 'The diagram renderer could not be loaded. Check your connection.'
const ENDLESS = 'This diagram never finished drawing.'
const TOO_LONG = 'This diagram is too long to draw.'

/**
 * The page's end of the library, which reads and draws in a thread of its own. The texts come from anywhere, and one that
 * takes for ever would freeze the page. So whatever takes too long ends with its worker, and is never tried again.
 */
export class DrawingEngine implements MermaidLibrary {
  #worker: Worker | undefined
  #config: MermaidConfiguration = {}
  /** The request in hand, or the last one. */
  #last: Promise<unknown> = Promise.resolve()
  #lastId = 0
  readonly #endless = new Set<string>()
  readonly #startWorker: () => Worker

  constructor(startWorker: () => Worker) {
    this.#startWorker = startWorker
  }

  initialize(config: MermaidConfiguration): void {
    this.#config = config
  }

  async parse(source: string, { suppressErrors = false } = {}): Promise<boolean> {
    const answer = await this.#ask({ source, config: this.#config })
    if (answer.at !== 'failed') return true
    if (suppressErrors) return false
    throw new Error(answer.message)
  }

  async render(id: string, source: string): Promise<{ svg: string }> {
    const answer = await this.#ask({ source, config: this.#config, drawAs: id })
    if (answer.at === 'drawn') return { svg: answer.svg }
    throw new Error(answer.at === 'failed' ? answer.message : 'The diagram renderer answered without a drawing.')
  }

  /** They are functions, which no worker can be handed. */
  registerLayoutLoaders(): never {
    throw new Error('Diagrams are drawn in a worker, which takes no further layouts.')
  }

  /** One at a time, so that each is given the whole of its time. */
  #ask(request: EngineRequest): Promise<EngineAnswer> {
    const answer = this.#last.then(() => this.#answerTo(request))
    this.#last = answer.catch(() => {})
    return answer
  }

  #answerTo(request: EngineRequest): Promise<EngineAnswer> {
    if (this.#endless.has(request.source)) return Promise.reject(new UndrawableDiagramError(ENDLESS))
    const { promise, resolve, reject } = Promise.withResolvers<EngineAnswer>()
    const listening = new AbortController()
    this.#lastId += 1
    const id = this.#lastId
    const fail = (failure: Error) => {
      this.#worker?.terminate()
      this.#worker = undefined
      reject(failure)
    }
    let limit = setTimeout(() => fail(new Error(NOT_LOADED)), LOADING_LIMIT_MS)
    const hear = ({ data: { id: answered, answer } }: MessageEvent<NumberedAnswer>) => {
      if (answered !== id) return
      if (answer.at === 'begun') {
        clearTimeout(limit)
        limit = setTimeout(() => {
          this.#endless.add(request.source)
          fail(new UndrawableDiagramError(ENDLESS))
        }, DRAWING_LIMIT_MS)
      } else if (answer.at !== 'failed') resolve(answer)
      else if (answer.code === 'LIMIT') reject(new UndrawableDiagramError(TOO_LONG))
      // A worker that has once failed to load a part of itself may never get it.
      else if (isChunkLoadFailure(new TypeError(answer.message))) fail(new Error(NOT_LOADED))
      else resolve(answer)
    }
    const { signal } = listening
    try {
      this.#worker ??= this.#startWorker()
      this.#worker.addEventListener('message', hear, { signal })
      this.#worker.addEventListener(
        'error',
        (event) => {
          event.preventDefault()
          fail(new Error(NOT_LOADED))
        },
        { signal },
      )
      this.#worker.postMessage({ id, request } satisfies NumberedRequest)
    } catch {
      fail(new Error(NOT_LOADED))
    }
    return promise.finally(() => {
      clearTimeout(limit)
      listening.abort()
    })
  }
}
