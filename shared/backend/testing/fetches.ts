import { vi } from 'vitest'

/** A fetch that gives these answers, or throws these errors, one after another, and notes what it was sent and when. */
export function answering(...answers: readonly (Response | Error)[]) {
  const sent: (RequestInit & { readonly url: string; readonly at: number })[] = []
  async function fetchImpl(url: string, options: RequestInit): Promise<Response> {
    const answer = answers[sent.length] ?? new Error('One request too many')
    sent.push({ ...options, url, at: Date.now() })
    if (answer instanceof Error) throw answer
    return answer
  }
  return { fetchImpl, sent }
}

export const neverAnswering = (_url: string, { signal }: RequestInit) =>
  new Promise<Response>((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)))

/** Runs the fake clock until the work has ended. Answers its result, or the name of its error. */
export async function outcomeOf(work: Promise<unknown>): Promise<unknown> {
  const outcome = work.catch((failure: Error) => failure.name)
  await vi.runAllTimersAsync()
  return outcome
}
