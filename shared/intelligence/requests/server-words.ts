import type { OrvekApiError } from '@quendal/backend/wire'
import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'

/** The places in which a refusal may say what it is about, in the order in which they count. */
function layersOf(error: unknown): readonly unknown[] {
  const body = fieldOf(error, 'serverDetail')
  return [fieldOf(body, 'detail'), fieldOf(body, 'details'), body].filter(isRecord)
}

function firstFilled(layers: readonly unknown[], name: string): string | null {
  return layers.map((layer) => textFieldOf(layer, name)).find((text) => text.trim() !== '') ?? null
}

/** The service's own code for a refused request. */
export function readServerCode(error: unknown): string | null {
  const layers = layersOf(error)
  return firstFilled(layers, 'code') ?? firstFilled(layers, 'error')
}

const SERVER_ERROR = 500

/**
 * Whether the service itself has refused the request. A proxy before it may also answer that something failed, even
 * after the request went through, but doesn't know the service's codes.
 */
export const isOfService = (refusal: OrvekApiError) => refusal.status < SERVER_ERROR || readServerCode(refusal) !== null

/** What the service says to people about a refused request. */
export const readServerUserMessage = (error: unknown) => firstFilled(layersOf(error), 'user_message')

export const readServerMessage = (error: unknown) => firstFilled(layersOf(error), 'message')

const isConflict = (error: unknown, code: string) => fieldOf(error, 'status') === 409 && readServerCode(error) === code

/** The turn is being continued already. */
export const isResumeConflict = (error: unknown) => isConflict(error, 'resume_conflict')

export interface LiveStreamUnavailable {
  readonly runId: string | null
  readonly reason: string | null
  /** The run is over, so there is nothing to wait for. */
  readonly ended: boolean
}

/** Null for any other error. */
export function readLiveStreamUnavailable(error: unknown): LiveStreamUnavailable | null {
  if (!isConflict(error, 'live_stream_unavailable')) return null
  const layers = layersOf(error)
  return {
    runId: firstFilled(layers, 'run_id')?.trim() ?? null,
    reason: firstFilled(layers, 'reason')?.trim() ?? null,
    ended: layers.some((layer) => fieldOf(layer, 'is_terminal') === true),
  }
}

/** What a line of a stream, or its payload, says to people. */
export function eventUserMessage(event: unknown): string | null {
  const data = fieldOf(event, 'data')
  const payload = typeof fieldOf(event, 'event') === 'string' && isRecord(data) ? data : event
  return firstFilled([payload], 'user_message') ?? firstFilled([payload], 'message')
}
