// An answer can be lost although the server has acted. Whoever presses again must not have it act twice.
import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import type { HostClient } from '@quendal/data/connection/host-clients'
import { getOrMake } from '@quendal/data/remember'
import { stableJson } from '@quendal/kit/stable-json'

/** One run of an action, as far as the server is concerned. */
export interface KeyedRun {
  readonly idempotencyKey: string
  /** What came of it is known, so the next equal run is another one. */
  settle(): void
}

/** Remembers the keys of the runs that nobody knows the outcome of. */
export class RunKeys {
  readonly #open = new Map<string, string>()

  /** Equal runs have one key until the outcome is known. */
  begin(...run: readonly unknown[]): KeyedRun {
    const identity = identityOf(run)
    if (identity === undefined) return { idempotencyKey: crypto.randomUUID(), settle() {} }
    const idempotencyKey = getOrMake(this.#open, identity, () => crypto.randomUUID())
    return {
      idempotencyKey,
      settle: () => {
        if (this.#open.get(identity) === idempotencyKey) this.#open.delete(identity)
      },
    }
  }

  forget(): void {
    this.#open.clear()
  }
}

function identityOf(run: readonly unknown[]): string | undefined {
  try {
    return stableJson(run)
  } catch {
    // An input that cannot be written as JSON is refused on its way to the server.
    return undefined
  }
}

const keysOfClients = new WeakMap<HostClient, RunKeys>()

/** They outlive the applet, which people may close and open again when something has failed. */
export function runKeysOf(client: HostClient): RunKeys {
  const known = keysOfClients.get(client)
  if (known) return known
  const keys = new RunKeys()
  keysOfClients.set(client, keys)
  forgetOnPersonChange(keys, (all) => all.forget())
  return keys
}
