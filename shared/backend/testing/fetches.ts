import { vi } from 'vitest'

/** A fetch that gives these responses, or throws these errors, one after another. It notes what was sent and when. */
export function respondingWith(...responses: readonly (Response | Error)[]) {
  const sent: (RequestInit & { readonly url: string; readonly at: number })[] = []
  async function fetchImpl(url: string, options: RequestInit): Promise<Response> {
    const response = responses[sent.length] ?? new Error('One request too many')
    sent.push({ ...options, url, at: Date.now() })
    if (response instanceof Error) throw response
    return response
  }
  return { fetchImpl, sent }
}

export const neverResponding = (_url: string, { signal }: RequestInit) =>
  new Promise<Response>((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)))

/** Runs the fake clock until the work has ended. Returns its result, or the name of its error. */
export async function outcomeOf(work: Promise<unknown>): Promise<unknown> {
  const outcome = work.catch((failure: Error) => failure.name)
  await vi.runAllTimersAsync()
  return outcome
}
