/** Several signals as one. */
export interface JoinedSignals {
  /** Aborted with the first of them, and for its reason. */
  readonly signal: AbortSignal
  /** To be called when the work is over: the others may live as long as the page. */
  leave(): void
}

type Given = readonly (AbortSignal | null | undefined)[]

/**
 * Pages don't use `AbortSignal.any`. WebKit forgets the signal that it returns at the next garbage collection, though a
 * request is still under way with it. No time limit ends that request any more, and once six of them hang, nothing else
 * gets through to their host. A controller is not forgotten as long as the given signals have its listener. A signal
 * that only a `Request` was made with is lost alike, so it goes into the options of `fetch`.
 */
export function joinSignals(...given: Given): JoinedSignals {
  const signals = given.filter((signal) => signal != null)
  const [only, ...others] = signals
  if (only && others.length === 0) return { signal: only, leave() {} }

  const joined = new AbortController()
  const leave = () => {
    for (const signal of signals) signal.removeEventListener('abort', follow)
  }
  function follow() {
    leave()
    joined.abort(signals.find(({ aborted }) => aborted)?.reason)
  }
  for (const signal of signals) signal.addEventListener('abort', follow)
  if (signals.some(({ aborted }) => aborted)) follow()
  return { signal: joined.signal, leave }
}

const READS = ['arrayBuffer', 'blob', 'bytes', 'formData', 'json', 'text'] as const

/**
 * A new `Response` around the body would tell of its end too, but WebKit then reports an abort as a `TypeError`. Whoever
 * reads the body as a stream gives the request a signal that lives no longer than the stream.
 */
function leaveAfterBody(response: Response, leave: () => void): void {
  for (const name of READS) {
    const read: unknown = response[name]
    if (typeof read !== 'function') continue
    const value = () => read.call(response).finally(leave)
    Object.defineProperty(response, name, { value, configurable: true })
  }
}

/** Joins the signals until the work has ended. When that returns a response, they still end the reading of its body. */
export async function withSignals<Result>(
  given: Given,
  work: (signal: AbortSignal) => Result | Promise<Result>,
): Promise<Result> {
  const { signal, leave } = joinSignals(...given)
  let result: Result
  try {
    result = await work(signal)
  } catch (failure) {
    leave()
    throw failure
  }
  // Nobody reads the body of a 204, which has none.
  if (result instanceof Response && result.status !== 204) leaveAfterBody(result, leave)
  else leave()
  return result
}
