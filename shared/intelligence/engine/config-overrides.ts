import type { OrvekTransport } from '@quendal/backend/transport'
import { isRecord } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../turn'
import type { BackendFacts } from './backend'

/** Older servers don't know these, and would refuse the whole turn. */
const STARTABLE_OVERRIDE_KEYS: readonly string[] = ['conversation_instructions', 'agent_mode']

const LLM_PARAMS_PATH = '/schema/bundle/llm-params'
const LLM_PARAMS_READ_TIMEOUT_MS = 4000
const LLM_PARAMS_RETRY_MS = 60_000

type Keys = readonly string[] | null

interface Read {
  readonly keys: Promise<Keys>
  /** Until then, a read that has found nothing isn't repeated. */
  staleAt: number
}

const readsByAddress = new Map<string, Read>()
const readsByTransport = new WeakMap<OrvekTransport, Read>()

async function readKeys(transport: OrvekTransport): Promise<Keys> {
  try {
    const signal = AbortSignal.timeout(LLM_PARAMS_READ_TIMEOUT_MS)
    const response = await transport.fetch(LLM_PARAMS_PATH, { headers: { Accept: 'application/json' }, signal })
    const answer: unknown = response.ok ? await response.json() : null
    return isRecord(answer) && isRecord(answer.properties) ? Object.keys(answer.properties) : null
  } catch {
    // Nothing is known then, and the turn goes without these settings.
    return null
  }
}

/** The settings of a model that a server takes; null when it cannot be asked. */
async function llmParamsKeys(transport: OrvekTransport, baseUrl?: string): Promise<Keys> {
  const address = baseUrl?.replace(/\/+$/, '')
  const known = address ? readsByAddress.get(address) : readsByTransport.get(transport)
  if (known && Date.now() < known.staleAt) return known.keys
  const read: Read = { keys: readKeys(transport), staleAt: Number.POSITIVE_INFINITY }
  if (address) readsByAddress.set(address, read)
  else readsByTransport.set(transport, read)
  const keys = await read.keys
  if (keys === null) read.staleAt = Date.now() + LLM_PARAMS_RETRY_MS
  return keys
}

/** The names among the overrides that this server must not be sent. */
async function withheldConfigOverrides(
  overrides: ServerRecord,
  transport: OrvekTransport,
  { doors, target }: BackendFacts,
): Promise<readonly string[]> {
  const asked = STARTABLE_OVERRIDE_KEYS.filter((key) => Object.hasOwn(overrides, key))
  if (asked.length === 0 || (doors && !doors.includes(`GET ${LLM_PARAMS_PATH}`))) return asked
  const keys = await llmParamsKeys(transport, target?.baseUrl)
  return asked.filter((key) => !keys?.includes(key))
}

/** The turn without the settings that its server doesn't know. */
export async function withKnownOverrides(
  turn: ServerRecord,
  transport: OrvekTransport,
  facts: BackendFacts,
): Promise<ServerRecord> {
  const { config_overrides: overrides, ...rest } = turn
  if (!isRecord(overrides)) return turn
  const withheld = await withheldConfigOverrides(overrides, transport, facts)
  if (withheld.length === 0) return turn
  const kept = Object.entries(overrides).filter(([name]) => !withheld.includes(name))
  return kept.length > 0 ? { ...rest, config_overrides: Object.fromEntries(kept) } : rest
}
