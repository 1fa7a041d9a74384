/*
 * Replaces the page in a start with the values it gives. The page is read first, and only when it
 * says something are the agent's declarations fetched. `mapScope` then sorts the values, and the
 * result is merged under what the start names itself. A page that refuses the send rejects the
 * whole call.
 */
import type { ServerRecord } from '../../turn/state'
import { contextValueWire } from '../rules/value-wire'
import { type AgentDeclarations, agentDeclarations, type RunTierReader } from './declarations'
import { mapScope } from './map-scope'
import { readPage } from './read-page'
import type { ScopedRequest } from './scope-request'

const NOTHING_DECLARED: AgentDeclarations = { variables: [], policies: [] }

function readDeclarationsOf(request: ScopedRequest, runTier: RunTierReader | undefined) {
  // `declarationsOf` replaces the pair as a whole: without a version of its own it doesn't borrow
  // the request's.
  const { agentId, agentVersionId: versionId } = request.declarationsOf ?? request
  if (!runTier || !agentId) return null
  return agentDeclarations(runTier, { agentId, ...(versionId && { versionId }) })
}

const hasEntries = (record: ServerRecord) => Object.keys(record).length > 0

/**
 * The start without its page, whose values now stand among the start's variables, context and context rows. What the
 * start names itself counts more.
 */
export async function withMappedScope<Request extends ScopedRequest>(
  { runTier }: { readonly runTier?: RunTierReader },
  request: Request,
): Promise<Request> {
  const { applicationScope: _, readScope: _read, declarationsOf: _of, ...others } = request
  const { scopeMappings, scopeFallthrough, alwaysOnKeys, ...rest } = others
  // The type still holds, since only optional fields were removed.
  const plain = rest as unknown as Request
  const reading = await readPage(request)
  if (!reading) return plain

  const declarations = await readDeclarationsOf(request, runTier)
  // If the declarations are unknown, the fallthrough is `none` whatever the request asks, so only
  // mapped values go along, all of them as context.
  const { variables: mapped, entries } = mapScope({
    ...(declarations ?? NOTHING_DECLARED),
    scope: reading.scope ?? {},
    mappings: reading.mappings ?? scopeMappings ?? {},
    ...(declarations ? scopeFallthrough && { fallthrough: scopeFallthrough } : { fallthrough: 'none' }),
    alwaysOnKeys: reading.alwaysOnKeys ?? alwaysOnKeys ?? [],
  })
  // The page's own entries come last and so replace mapped ones with the same key.
  const items = [...entries, ...(reading.contextEntries ?? [])].map(({ key, value, label = key, type }) => [
    key,
    contextValueWire(key, value, { label, ...(type && { type }) }),
  ])
  const context = { ...Object.fromEntries(items), ...request.context }
  // Later spreads win: an offer gives way to a mapped value, and both to the start's own.
  const variables = { ...reading.offer, ...mapped, ...request.variables }
  const own = request.contextRows ?? []
  const ownKeys = new Set(own.map(({ key }) => key))
  const contextRows = [...(reading.contextRows ?? []).filter(({ key }) => !ownKeys.has(key)), ...own]
  // An empty result adds no field, so a start without variables doesn't gain an empty record.
  return {
    ...plain,
    ...(hasEntries(variables) && { variables }),
    ...(hasEntries(context) && { context }),
    ...(contextRows.length > 0 && { contextRows }),
  }
}
