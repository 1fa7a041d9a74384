/*
 * Decides whether a line of a run's stream is also news for the rest of the page, and under which
 * kind it is passed on. The name of the event is looked at first, then the code, type or kind
 * within its data. A line on none of the lists, or whose data is no plain record, yields an empty
 * list.
 */
import { fieldOf, isPlainRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import type { RunStreamEnvelope } from '../streams/envelope'
import type { SideEvent } from './state'

const BY_NAME = new Set(['resource_changed', 'structured_output', 'record_update', 'context_analysis'])

const INFO_CODES = new Set<unknown>([
  'usage_state',
  'duplicate_turn_ignored',
  'delegated_hold_waiting',
  'delegated_hold_released',
])

const DATA_TYPES = new Set<unknown>([
  'conversation_id',
  'conversation_labeled',
  'mandate_run',
  'mandate_input_required',
  'memory_context_injected',
  'memory_observer_completed',
  'memory_reflector_completed',
  'memory_buffer_spawned',
  'memory_error',
  'context_delta',
  'context_changed',
  'context_persisted',
  'context_conflict',
  'context_persist_failed',
  'media_block',
  'image_output',
  'partial_image',
  'audio_stream_chunk',
  'audio_stream_end',
  'media_notice',
  'understanding_changed',
  'agent_mode_changed',
])

const DATA_KINDS = new Map<unknown, string>([
  ['value_store.stored', 'value_store_stored'],
  ['value_store.groomed', 'context_groomed'],
])

/**
 * A listed `type` wins over `kind`, which is only looked up without one: `value_store.groomed`
 * becomes `context_groomed`. An `info` line with the code `usage_state` becomes
 * `info:usage_state`.
 */
function sideKindOf(event: string, data: Readonly<Record<string, unknown>>): string | undefined {
  if (BY_NAME.has(event)) return event
  if (event === 'info' && INFO_CODES.has(data.code)) return `info:${data.code}`
  if (event !== 'data') return undefined
  return DATA_TYPES.has(data.type) ? stringOrEmpty(data.type) : DATA_KINDS.get(data.kind)
}

/** What the line tells the stores of all conversations, and whoever else listens. */
export function sideEventsOf({ event, data }: RunStreamEnvelope, conversationId: string | null): readonly SideEvent[] {
  const kind = isPlainRecord(data) ? sideKindOf(event, data) : undefined
  if (!kind || !isPlainRecord(data)) return []
  // The order counts: the first id that isn't empty wins, and the caller's conversation is used
  // only when none of the three places names one.
  const places = [data, fieldOf(data, 'parent_refs'), fieldOf(data, 'metadata')]
  const named = places.map((place) => textFieldOf(place, 'conversation_id')).find((id) => id !== '')
  return [{ kind, conversationId: named ?? conversationId, data }]
}
