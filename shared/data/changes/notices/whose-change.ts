import { nap } from '@quendal/kit/nap'
import type { OpLedger } from '../../entity/op-ledger'
import { tabOpId } from '../../page/tab-id'
import { rememberKey } from '../../remember'
import type { ChangeReceipt } from '../receipts/receipt'
import { noticeState } from './state'

/** How long the notice of an unknown tool call waits for this page's own receipt of that call. */
export const HOLD_MS = 400

const CALL = 'call:'

/** The op id under which the writes of an agent's tool call are told. */
export async function callOpId(conversationId: string, callId: string): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(`${conversationId}:${callId}`))
  return CALL + Array.from(new Uint8Array(digest, 0, 16), (byte) => byte.toString(16).padStart(2, '0')).join('')
}

/** A tool call is this page's own once the page has read one of its writes again. */
export async function learnCallOf({ conversation_id, actor }: ChangeReceipt): Promise<void> {
  if (conversation_id && actor?.call_id)
    rememberKey(noticeState().calls, await callOpId(conversation_id, actor.call_id))
}

export async function isOwnChange(opId: string | undefined, ledger: Pick<OpLedger, 'isOwn'>, holdMs: number) {
  if (!opId) return false
  if (!opId.startsWith(CALL)) return opId === tabOpId() || ledger.isOwn(opId)
  const { calls } = noticeState()
  if (!calls.has(opId)) await nap(holdMs)
  return calls.has(opId)
}
