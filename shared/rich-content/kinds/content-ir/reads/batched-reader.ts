import { messageOf } from '@quendal/kit/message-of'
import { textFieldOf } from '@quendal/kit/unknown-value'

/** Collects the keys that are asked for at once into one read. */
export interface BatchedReader<Value> {
  (key: string): Promise<Value>
  /** Asks for the key anew, whatever is being read. */
  overtake(key: string): Promise<Value>
  /** How many reads it has made. */
  flushes(): number
}

interface Waiting<Value> extends PromiseWithResolvers<Value> {
  readonly key: string
}

type Outcome<Value> = { readonly found: ReadonlyMap<string, Value> } | { readonly failure: unknown }

const reasonOf = (failure: unknown) => textFieldOf(failure, 'reason') || messageOf(failure)

/** One key that can't be read fails alone: a failed batch is read again in halves. */
export function createBatchedReader<Value>(
  read: (keys: readonly string[]) => Promise<ReadonlyMap<string, Value>>,
  missing: Value,
): BatchedReader<Value> {
  const running = new Map<string, Promise<Value>>()
  let batch = new Map<string, Waiting<Value>>()
  let reads = 0

  async function attempt(waiting: readonly Waiting<Value>[]): Promise<Outcome<Value>> {
    reads += 1
    try {
      return { found: await read(waiting.map(({ key }) => key)) }
    } catch (failure) {
      return { failure }
    }
  }
  async function settle(waiting: readonly Waiting<Value>[], outcome: Outcome<Value>): Promise<void> {
    if ('found' in outcome) {
      for (const { key, resolve } of waiting) resolve(outcome.found.get(key) ?? missing)
      return
    }
    const reject = (failure: unknown) => {
      for (const one of waiting) one.reject(failure)
    }
    if (waiting.length === 1) return reject(outcome.failure)
    const middle = Math.ceil(waiting.length / 2)
    const halves = [waiting.slice(0, middle), waiting.slice(middle)] as const
    const [first, second] = await Promise.all([attempt(halves[0]), attempt(halves[1])])
    // What fails both halves alike is not the fault of a key.
    if ('failure' in first && 'failure' in second && reasonOf(first.failure) === reasonOf(second.failure)) {
      return reject(first.failure)
    }
    await Promise.all([settle(halves[0], first), settle(halves[1], second)])
  }

  async function flush(): Promise<void> {
    const waiting = [...batch.values()]
    batch = new Map()
    for (const { key, promise } of waiting) running.set(key, promise)
    await null
    await settle(waiting, await attempt(waiting))
    for (const { key, promise } of waiting) if (running.get(key) === promise) running.delete(key)
  }

  function ask(key: string): Promise<Value> {
    const known = batch.get(key)?.promise ?? running.get(key)
    if (known) return known
    if (batch.size === 0) queueMicrotask(flush)
    const waiting = { key, ...Promise.withResolvers<Value>() }
    batch.set(key, waiting)
    return waiting.promise
  }

  return Object.assign(ask, {
    flushes: () => reads,
    overtake(key: string) {
      running.delete(key)
      return ask(key)
    },
  })
}
