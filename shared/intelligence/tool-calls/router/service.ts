/*
 * Speaks to the agent service about the tool calls of one conversation: which are pending, who may
 * run them, and what came out. Requests share one path builder, and the transport is asked for
 * anew each time. Replies are read as unknown data and turned into plain values, so that a field
 * of the wrong type gives a cautious default. `claim` turns failures into a state, while the other
 * methods let them reach their caller.
 */
import type { OrvekTransport } from '@quendal/backend/transport'
import { OrvekApiError } from '@quendal/backend/wire'
import { listOf } from '@quendal/data/stored-values'
import { fieldOf, isFiniteNumber, isRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import { encodePathSegment, type JsonRequest, requestAgentJson } from '../../streams'
import type { DelegatedCall } from '../delegated-call'
import type { ToolResult } from './outcomes'

export type ClaimState =
  | 'claimed'
  /** Another page holds the call. */
  | 'elsewhere'
  /** It is kept for the page that started the run. */
  | 'held'
  | 'busy'
  | 'gone'
  /** The service knows no claims. */
  | 'unsupported'
  | 'error'

interface ClaimAnswer {
  readonly state: ClaimState
  readonly leaseMs: number
}

interface ResultsAnswer {
  readonly claimedElsewhere: readonly unknown[]
  readonly held: boolean
  readonly continuationNeeded: boolean
  readonly requestId: string | null
}

const CLAIM_STATES: readonly unknown[] = ['claimed', 'elsewhere', 'held', 'busy', 'gone'] satisfies ClaimState[]
const WITHOUT_CLAIMS: readonly unknown[] = [404, 405]

/**
 * Gives a list of one or none, so that `flatMap` drops items without the three texts that identify
 * a call. Other fields that are malformed fall back to null or an empty object and don't cost the
 * call.
 */
function pendingCallOf(item: unknown): DelegatedCall[] {
  if (!isRecord(item)) return []
  const { conversation_id: conversationId, call_id: callId, tool_name: toolName, arguments: given } = item
  if (typeof conversationId !== 'string' || typeof callId !== 'string' || typeof toolName !== 'string') return []
  const { execution_authorization: authorization } = item
  return [
    {
      conversationId,
      requestId: stringOrEmpty(item.user_request_id) || null,
      callId,
      toolName,
      arguments: isRecord(given) ? given : {},
      executionAuthorization: isRecord(authorization) ? authorization : null,
      holdUntil: stringOrEmpty(item.held_until) || null,
      source: 'pending',
    },
  ]
}

/** What the agent service offers for the tool calls of one conversation. */
export class CallService {
  constructor(
    private readonly conversationId: string,
    private readonly transport: () => Promise<OrvekTransport> | OrvekTransport,
  ) {}

  async #ask(operation: string, request: JsonRequest): Promise<unknown> {
    const path = `/ai/conversations/${encodePathSegment(this.conversationId)}/${operation}`
    return requestAgentJson(await this.transport(), path, request)
  }

  async pending(signal?: AbortSignal): Promise<DelegatedCall[]> {
    return listOf(await this.#ask('pending_calls', signal ? { signal } : {})).flatMap(pendingCallOf)
  }

  /** Never fails. `takeover` says that this page did not start the run. */
  async claim(call: DelegatedCall, instanceId: string, takeover: boolean, signal: AbortSignal): Promise<ClaimAnswer> {
    const { callId, toolName } = call
    const answerOf = (state: ClaimState, leaseMs = 0): ClaimAnswer => ({ state, leaseMs })
    try {
      const body = { instance_id: instanceId, call_ids: [callId], takeover }
      const expectedErrorStatuses = [404, 405]
      const answer = await this.#ask('tool_calls/claim', { method: 'POST', body, signal, expectedErrorStatuses })
      const claims = fieldOf(answer, 'claims')
      // A reply without a list of claims is treated like a service that has no such door.
      if (!Array.isArray(claims)) return answerOf('unsupported')
      const claim = claims.find((one) => textFieldOf(one, 'call_id') === callId)
      // A list that leaves out this call means that the call is gone. A state not among the known
      // ones is read as 'busy', so an unfamiliar word is not mistaken for a claim.
      const state = claim ? fieldOf(claim, 'state') : 'gone'
      const leaseMs = fieldOf(answer, 'lease_ms')
      return answerOf(
        CLAIM_STATES.includes(state) ? (state as ClaimState) : 'busy',
        isFiniteNumber(leaseMs) ? leaseMs : 0,
      )
    } catch (failure) {
      // 404 and 405 say that the door doesn't exist, which differs from a failed attempt:
      // 'unsupported' lets the caller go on without a claim. Other failures give 'error', and an
      // abort is left out of the log because the caller wanted it.
      if (failure instanceof OrvekApiError && WITHOUT_CLAIMS.includes(failure.status)) return answerOf('unsupported')
      if (!signal.aborted) {
        console.error(`intelligence tools: could not claim ${toolName} (${callId}) for this page`, failure)
      }
      return answerOf('error')
    }
  }

  /** Gives the calls back when the page goes. */
  async release(callIds: readonly string[], instanceId: string): Promise<void> {
    const body = { instance_id: instanceId, call_ids: callIds, reason: 'page_left' }
    // `keepalive` lets the request outlive the page that sends it. One request carries all the
    // ids, and a failure is left to the caller to catch.
    await this.#ask('tool_calls/release', { method: 'POST', body, keepalive: true })
  }

  async answer(
    result: ToolResult,
    instanceId: string | undefined,
    options: Pick<JsonRequest, 'keepalive'> = {},
  ): Promise<ResultsAnswer> {
    // The instance id is left out when there was no claim, so the service isn't told of a holder
    // that doesn't exist.
    const body = { results: [result], ...(instanceId && { instance_id: instanceId }) }
    const answer = await this.#ask('tool_results', { method: 'POST', body, ...options })
    // The flags must be exactly true, so `"true"` or 1 counts as no. A reply of `{}` thus reads as
    // accepted, with nobody else holding the call and no turn to continue.
    return {
      claimedElsewhere: listOf(fieldOf(answer, 'claimed_elsewhere')),
      held: fieldOf(answer, 'held') === true,
      continuationNeeded: fieldOf(answer, 'continuation_needed') === true,
      requestId: textFieldOf(answer, 'user_request_id') || null,
    }
  }
}
