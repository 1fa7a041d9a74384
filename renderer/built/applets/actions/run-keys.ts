// An answer can be lost although the server has acted. Whoever presses again must not have it act twice.
import type { HostClient } from '@quendal/data/connection/host-clients'
import { recordOf } from '@quendal/data/stored-values'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { sha256Of } from '@quendal/kit/sha-256'
import { stableJson } from '@quendal/kit/stable-json'
import { isFiniteNumber, textFieldOf } from '@quendal/kit/unknown-value'
import type { ActionRunner } from '../host/ports'
import { clientMemory } from '../surfaces/client-memory'

/** Its beginning has it go with all else that applets keep, when somebody signs out. */
const STORED = 'quendal.applets.open-actions'
const MOST_STORED = 100
/** On the next day the same press is meant anew. */
export const STORED_FOR_MS = 12 * 60 * 60 * 1000
/** Longer than a press takes to the server. */
const SETTLED_FOR_MS = 60_000

interface OpenRun {
  readonly key: string
  readonly at: number
  /** When its outcome became known. Another window may have been pressed before, and still be on its way. */
  readonly settledAt?: number
}

/** Those that the page's storage doesn't take. */
const onlyHere = clientMemory<OpenRun>()

function storedRuns(): Map<string, OpenRun> {
  const known = Object.entries(recordOf(storedJson(pageStorage('localStorage'), STORED)))
  return new Map(
    known.flatMap(([identity, run]) => {
      const key = textFieldOf(run, 'key')
      const { at, settledAt } = recordOf(run)
      if (!key || !isFiniteNumber(at) || Math.abs(Date.now() - at) >= STORED_FOR_MS) return []
      if (!isFiniteNumber(settledAt)) return [[identity, { key, at }]]
      return Math.abs(Date.now() - settledAt) < SETTLED_FOR_MS ? [[identity, { key, at, settledAt }]] : []
    }),
  )
}

/** Answers whether there was room. */
function store(runs: ReadonlyMap<string, OpenRun>): boolean {
  const storage = pageStorage('localStorage')
  try {
    storage?.setItem(STORED, JSON.stringify(Object.fromEntries([...runs].slice(-MOST_STORED))))
    return storage !== undefined
  } catch {
    return false
  }
}

/**
 * The keys of the runs that nobody knows the outcome of, by what they do. People also close an applet that fails, and open
 * it again; the page may have ended in the middle of one; and another window may be pressed meanwhile.
 */
function openKeys(client: HostClient) {
  const here = onlyHere(client)
  const known = (identity: string) => here.get(identity) ?? storedRuns().get(identity)
  function keep(identity: string, run: OpenRun): void {
    const stored = storedRuns()
    // The latest stay longest.
    stored.delete(identity)
    if (store(stored.set(identity, run))) here.delete(identity)
    else here.set(identity, run)
  }
  return {
    keyOf(identity: string, pressedAt: number): string {
      const before = known(identity)
      // Since the clock was set back, every press would seem to have come before the outcome of the last one.
      const isSetBack = (before?.settledAt ?? 0) > Date.now()
      if (before && !isSetBack && pressedAt < (before.settledAt ?? Number.POSITIVE_INFINITY)) return before.key
      const run = { key: crypto.randomUUID(), at: Date.now() }
      keep(identity, run)
      return run.key
    },
    settle(identity: string, key: string): void {
      const run = known(identity)
      if (run?.key === key && run.settledAt === undefined) keep(identity, { ...run, settledAt: Date.now() })
    },
  }
}

async function identityOf(run: readonly unknown[]): Promise<string> {
  try {
    return await sha256Of(stableJson(run))
  } catch {
    // An input that cannot be written as JSON counts as different from every other.
    return crypto.randomUUID()
  }
}

/** Sends equal runs under one key until their outcome is known. `run` says all that makes two of them equal. */
export function underOneKey(
  server: ActionRunner,
  client: HostClient,
  run: readonly unknown[],
  pressedAt: number,
): ActionRunner & { settle(): void } {
  const keys = openKeys(client)
  let answered: { readonly identity: string; readonly key: string } | undefined
  return {
    async run(request) {
      const identity = await identityOf(run)
      const key = keys.keyOf(identity, pressedAt)
      const result = await server.run({ idempotencyKey: key, ...request })
      answered = { identity, key }
      return result
    },
    /** Without an answer, nobody knows yet whether the server has acted. */
    settle() {
      if (answered) keys.settle(answered.identity, answered.key)
    },
  }
}
