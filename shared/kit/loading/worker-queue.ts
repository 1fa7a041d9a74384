import { isChunkLoadFailure } from './chunk-loading'

const LOADING_LIMIT_MS = 30_000

type Said =
  /** The worker has loaded all that the request needs. From here on its time counts. */
  { readonly at: 'begun' } | { readonly at: 'failed'; readonly message: string; readonly code?: string }

/** What a worker of a queue tells of a request: that it begins, and then its result or why there is none. */
export type WorkerAnswer<Result> = Result | Said

/** An answer belongs to the request of the same number. */
export interface NumberedRequest<Request> {
  readonly id: number
  readonly request: Request
}

export interface NumberedAnswer<Answer> {
  readonly id: number
  readonly answer: Answer
}

/** The worker, or a part of it, did not load. The next request starts another. */
export class WorkerNotLoadedError extends Error {
  override readonly name = 'WorkerNotLoadedError'
}

/** The request took too long, and has ended with its worker. */
export class EndlessWorkError extends Error {
  override readonly name = 'EndlessWorkError'
}

/** The worker could not do it, and says why. */
export class WorkFailedError extends Error {
  override readonly name = 'WorkFailedError'
  constructor(
    message: string,
    readonly code: string | undefined,
  ) {
    super(message)
  }
}

/**
 * The page's end of a worker that reads texts from anywhere. One that takes for ever would freeze the page; here it ends
 * with its worker. It is asked one thing at a time, so that each is given the whole of its time.
 */
export class WorkerQueue<Request, Result extends { readonly at: string }> {
  #worker: Worker | undefined
  /** The request in hand, or the last one. */
  #last: Promise<unknown> = Promise.resolve()
  #lastId = 0
  readonly #startWorker: () => Worker
  readonly #limitMs: number

  constructor(startWorker: () => Worker, limitMs: number) {
    this.#startWorker = startWorker
    this.#limitMs = limitMs
  }

  /** The request is made when its turn comes. `onEndless` hears before the next turn that this one took too long. */
  ask(makeRequest: () => Request, onEndless: () => void): Promise<Result> {
    const answer = this.#last.then(() => this.#answerTo(makeRequest(), onEndless))
    this.#last = answer.catch(() => {})
    return answer
  }

  #answerTo(request: Request, onEndless: () => void): Promise<Result> {
    const { promise, resolve, reject } = Promise.withResolvers<Result>()
    const listening = new AbortController()
    this.#lastId += 1
    const id = this.#lastId
    const fail = (failure: Error) => {
      this.#worker?.terminate()
      this.#worker = undefined
      reject(failure)
    }
    let limit = setTimeout(() => fail(new WorkerNotLoadedError()), LOADING_LIMIT_MS)
    const hear = ({ data: { id: answered, answer } }: MessageEvent<NumberedAnswer<WorkerAnswer<Result>>>) => {
      if (answered !== id) return
      if (saysThat(answer, 'begun')) {
        clearTimeout(limit)
        limit = setTimeout(() => {
          onEndless()
          fail(new EndlessWorkError())
        }, this.#limitMs)
      } else if (!saysThat(answer, 'failed')) resolve(answer)
      // A worker that has once failed to load a part of itself may never get it.
      else if (isChunkLoadFailure(new TypeError(answer.message))) fail(new WorkerNotLoadedError())
      else reject(new WorkFailedError(answer.message, answer.code))
    }
    const { signal } = listening
    try {
      this.#worker ??= this.#startWorker()
      this.#worker.addEventListener('message', hear, { signal })
      this.#worker.addEventListener(
        'error',
        (event) => {
          event.preventDefault()
          fail(new WorkerNotLoadedError())
        },
        { signal },
      )
      this.#worker.postMessage({ id, request } satisfies NumberedRequest<Request>)
    } catch {
      fail(new WorkerNotLoadedError())
    }
    return promise.finally(() => {
      clearTimeout(limit)
      listening.abort()
    })
  }
}

const saysThat = <At extends Said['at']>(
  answer: { readonly at: string },
  at: At,
): answer is Extract<Said, { readonly at: At }> => answer.at === at
