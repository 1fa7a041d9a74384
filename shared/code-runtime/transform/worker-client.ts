import { formatDuration } from '@quendal/kit/format-time'
import { messageOf } from '@quendal/kit/message-of'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import type { StoredFiles, TransformAnswer, TransformOptions } from './code-graph'

const LOAD_LIMIT_MS = 20_000
/** Ordinary code takes a fraction of a second. */
const SOURCE_LIMIT_MS = 15_000

export interface TransformRequest {
  readonly id: number
  readonly files: StoredFiles
  readonly entry: string
  readonly options?: TransformOptions
}

interface Waiting {
  readonly request: TransformRequest
  /** Without an answer the page compiles the files itself. */
  readonly settle: (answer: TransformAnswer | undefined) => void
}

type State =
  | { readonly at: 'unasked' }
  /** There is none, or it failed. It is never tried again. */
  | { readonly at: 'none' }
  | { readonly at: 'loading' | 'loaded'; readonly worker: Worker }

function tookTooLong({ entry }: TransformRequest): TransformAnswer {
  const message = `This code took longer than ${formatDuration(SOURCE_LIMIT_MS, { style: 'compact' })} to compile.`
  return { ok: false, error: { code: 'compile_error', message, retryable: false, diagnostic: entry } }
}

/** Hands sources to the worker, which compiles them one after another in the order in which they came. */
export class WorkerClient {
  #state: State = { at: 'unasked' }
  readonly #waiting = new Map<number, Waiting>()
  #lastId = 0
  /** Runs out when the worker takes too long to load, or later to compile the source that it has in hand. */
  #limit: ReturnType<typeof setTimeout> | undefined

  readonly #create: (() => Worker) | undefined
  readonly #tell: (reason: string) => void

  /** `create` is absent where there are no workers. `tell` hears why none can serve. */
  constructor(create: (() => Worker) | undefined, tell: (reason: string) => void) {
    this.#create = create
    this.#tell = tell
  }

  /** The worker; nothing when there is none. */
  start(): Worker | undefined {
    if (this.#state.at === 'unasked') this.#startWorker()
    return this.#worker
  }

  get #worker(): Worker | undefined {
    return 'worker' in this.#state ? this.#state.worker : undefined
  }

  /** Answers nothing when no worker can serve. */
  transform(files: StoredFiles, entry: string, { mediaKit }: TransformOptions): Promise<TransformAnswer | undefined> {
    if (!this.start()) return Promise.resolve(undefined)
    this.#lastId += 1
    const request = { id: this.#lastId, files: { ...files }, entry, ...(mediaKit && { options: { mediaKit } }) }
    return new Promise((settle) => {
      this.#waiting.set(request.id, { request, settle })
      if (this.#waiting.size === 1) this.#limitSource()
      this.#post(request)
    })
  }

  #startWorker(): void {
    if (!this.#create) {
      this.#giveUp('this runtime has no Web Worker')
      return
    }
    try {
      const worker = this.#create()
      this.#state = { at: 'loading', worker }
      worker.addEventListener('message', ({ data }) => this.#hear(worker, data))
      worker.addEventListener('error', (event) => {
        event.preventDefault()
        if (this.#worker === worker)
          this.#giveUp(`the transform worker failed (${event.message || 'it could not load'})`)
      })
      const limit = formatDuration(LOAD_LIMIT_MS, { style: 'compact' })
      this.#limit = setTimeout(
        () => this.#giveUp(`the transform worker did not finish loading within ${limit}`),
        LOAD_LIMIT_MS,
      )
    } catch (failure) {
      this.#giveUp(`the transform worker could not start (${messageOf(failure)})`)
    }
  }

  #post(request: TransformRequest): void {
    try {
      this.start()?.postMessage(request)
    } catch (failure) {
      this.#giveUp(`the transform worker refused the body (${messageOf(failure)})`)
    }
  }

  #hear(worker: Worker, data: unknown): void {
    if (!isRecord(data) || this.#worker !== worker) return
    this.#state = { at: 'loaded', worker }
    const id = fieldOf(data, 'id') as number
    const waiting = this.#waiting.get(id)
    this.#waiting.delete(id)
    this.#limitSource()
    waiting?.settle(data.result as TransformAnswer)
  }

  /** Begins to count the time of the source that is now the first. */
  #limitSource(): void {
    if (this.#state.at !== 'loaded') return
    clearTimeout(this.#limit)
    const [first] = this.#waiting.values()
    if (first) this.#limit = setTimeout(() => this.#leaveBehind(first), SOURCE_LIMIT_MS)
  }

  /** The worker is stuck. The page would be too, so this source is given up, and another worker takes the rest. */
  #leaveBehind({ request, settle }: Waiting): void {
    this.#worker?.terminate()
    this.#state = { at: 'unasked' }
    this.#waiting.delete(request.id)
    settle(tookTooLong(request))
    for (const one of [...this.#waiting.values()]) this.#post(one.request)
  }

  #giveUp(reason: string): void {
    clearTimeout(this.#limit)
    this.#worker?.terminate()
    this.#state = { at: 'none' }
    this.#tell(reason)
    const left = [...this.#waiting.values()]
    this.#waiting.clear()
    for (const { settle } of left) settle(undefined)
  }
}
