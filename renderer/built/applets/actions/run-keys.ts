// An answer can be lost although the server has acted. Whoever presses again must not have it act twice.
import type { HostClient } from '@quendal/data/connection/host-clients'
import { sha256Of } from '@quendal/kit/sha-256'
import { stableJson } from '@quendal/kit/stable-json'
import { isFiniteNumber, textFieldOf } from '@quendal/kit/unknown-value'
import type { ActionRunner } from '../host/ports'
import { clientMemory } from '../surfaces/client-memory'
import { dayStore } from './day-store'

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

/** The name's beginning has it go with all else that applets keep, when somebody signs out. */
const stored = dayStore<OpenRun>('quendal.applets.open-actions', 100)

function storedRuns(): Map<string, OpenRun> {
  return new Map(
    [...stored.read()].flatMap(([identity, run]) => {
      const key = textFieldOf(run, 'key')
      const { at, settledAt } = run
      if (!key) return []
      if (!isFiniteNumber(settledAt)) return [[identity, { key, at }]]
      return Math.abs(Date.now() - settledAt) < SETTLED_FOR_MS ? [[identity, { key, at, settledAt }]] : []
    }),
  )
}

/**
 * The keys of the runs that nobody knows the outcome of, by what they do. People also close an applet that fails, and open
 * it again; the page may have ended in the middle of one; and another window may be pressed meanwhile.
 */
function openKeys(client: HostClient) {
  const here = onlyHere(client)
  const known = (identity: string) => here.get(identity) ?? storedRuns().get(identity)
  function keep(identity: string, run: OpenRun): void {
    const runs = storedRuns()
    // As the latest, it stays longest.
    runs.delete(identity)
    if (stored.write(runs.set(identity, run))) here.delete(identity)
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
