/*
 * Derives what a start says about its client and its circumstances. A start's `surfaceName` has
 * three cases in both functions: undefined falls back to the client's own surface, null means
 * none, and a string takes its place.
 */
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { ClientFacts } from '../client-facts'
import type { RunRegistry } from '../registry'
import { type StartFacts, startFactsOf } from '../run'
import { START_MARKS, type StartRequest } from './request'

/** The facts of the client under this surface; null means none. */
export function clientOfStart({
  client,
  surfaceName,
}: Pick<StartRequest, 'client' | 'surfaceName'>): ClientFacts | null {
  // For a client that holds nothing but a surface, a null `surfaceName` leaves an empty rest, so
  // the result is null and not an empty object.
  if (surfaceName === undefined) return client ?? null
  const { surface: _, ...rest } = client ?? {}
  if (surfaceName !== null) return { ...rest, surface: surfaceName }
  return Object.keys(rest).length > 0 ? rest : null
}

/**
 * Unset fields are left out, so these facts can be spread over older ones without erasing them. A
 * null surface name is kept, an empty one is not, and `holdsAsksInStream` is kept even when false.
 */
export function factsOfStart(request: StartRequest): StartFacts {
  const { agentId, agentVersionId, mandate, noPerson, withoutInterface, holdsAsksInStream } = request
  const { shortcutId, resultOnly } = request[START_MARKS] ?? {}
  const surfaceName = request.surfaceName === undefined ? textFieldOf(request.client, 'surface') : request.surfaceName
  return {
    ...(surfaceName !== '' && { surfaceName }),
    ...(agentId && { agentId }),
    ...(agentVersionId && { agentVersionId }),
    ...(mandate && { mandate }),
    ...(shortcutId && { shortcutId }),
    ...(resultOnly && { resultOnly }),
    ...(noPerson && { noPerson }),
    ...(withoutInterface && { withoutInterface }),
    ...(holdsAsksInStream !== undefined && { holdsAsksInStream }),
  }
}

/** What the newest run of a conversation was started with. */
export const lastRunFacts = (runs: RunRegistry | undefined, conversationId: string): StartFacts | undefined =>
  startFactsOf(runs?.byConversation(conversationId)?.value)
