/*
 * Reads a conversation's messages from the local agents and turns a 404 into null, so that a
 * conversation that doesn't exist yet can be told from an empty one.
 */
import type { OrvekTransport } from '@quendal/backend/transport'
import { requestAgentJson } from '@quendal/intelligence/streams'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { SavedMessage } from './saved-chat'

/** The messages as the local platform's agents keep them, without a database. */
export async function readDemoMessages(
  transport: OrvekTransport,
  conversationId: string,
): Promise<readonly SavedMessage[] | null> {
  try {
    const request = { expectedErrorStatuses: [404] }
    const saved = await requestAgentJson(transport, `/cx/conversations/${conversationId}`, request)
    return (saved as { readonly messages: readonly SavedMessage[] }).messages
  } catch (failure) {
    if (fieldOf(failure, 'status') === 404) return null
    // Anything else must not pass for a missing conversation.
    throw failure
  }
}
