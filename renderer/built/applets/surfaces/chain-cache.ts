import type { HostClient } from '@quendal/data/connection/host-clients'
import { ageOf } from '@quendal/kit/time-since'
import { plainCopy } from '../host/plain-copy'
import type { ChainAnswer } from './chain'
import { clientMemory } from './client-memory'

const KEPT_MS = 60_000

interface Entry {
  readonly load: Promise<ChainAnswer>
  /** Absent while it loads. */
  loadedAt?: number
}

const chainsOf = clientMemory<Entry>()

/** That there is no such surface is worth keeping too: a page asks for it again and again. */
const isKept = (answer: ChainAnswer) => answer.ok || answer.error.code === 'surface_not_found'

const isFresh = ({ loadedAt }: Entry) => loadedAt === undefined || ageOf(loadedAt) < KEPT_MS

function start(chains: Map<string, Entry>, key: string, load: () => Promise<ChainAnswer>): Entry {
  const entry: Entry = { load: load() }
  chains.set(key, entry)
  const drop = () => {
    if (chains.get(key) === entry) chains.delete(key)
  }
  entry.load.then((answer) => {
    entry.loadedAt = Date.now()
    if (!isKept(answer)) drop()
  }, drop)
  return entry
}

/** One load for all who ask within a minute. `force` begins another. */
export async function cachedSurfaceChain(
  client: HostClient,
  key: string,
  force: boolean,
  load: () => Promise<ChainAnswer>,
): Promise<ChainAnswer> {
  const chains = chainsOf(client)
  const known = force ? undefined : chains.get(key)
  const entry = known && isFresh(known) ? known : start(chains, key, load)
  const answer = await entry.load
  return answer.ok ? { ok: true, data: plainCopy(answer.data) ?? [] } : answer
}
