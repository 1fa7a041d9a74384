/*
 * Builds the request body of one chat turn and decides which operation of the service it goes to.
 * `turnCallOf` is the way in: it hands the pieces to `callOf`, which tries a manual definition
 * first, then a saved conversation, then a first turn to an agent or a mandate. Bodies are put
 * together by spreading objects, so the order of the spreads decides which value wins. The two
 * functions for overrides stand apart from this path.
 */
import { isRecord } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { joinToolsWire } from '../context/tools-wire'
import type { ServerRecord } from '../turn'
import type { ContentPart, ManualDefinition, SendRequest, UnsavedWire } from './send-request'

/** Who a turn is for. */
export type RunTarget =
  | { readonly kind: 'agent'; readonly id: string }
  | { readonly kind: 'mandate'; readonly id: string }
  | { readonly kind: 'workflow'; readonly id: string }

const MANDATE = 'mandate:'
const WORKFLOW = 'workflow:'

/**
 * The prefix picks the kind: "workflow:7" gives workflow 7, "mandate:k" gives mandate k, and a
 * text with neither prefix is an agent id. `mandateKey` counts only when `agent` is missing, empty
 * or a bare "mandate:".
 */
export function parseRunTarget(agent: string | undefined, mandateKey: string | undefined): RunTarget | null {
  if (agent?.startsWith(WORKFLOW)) return { kind: 'workflow', id: agent.slice(WORKFLOW.length) }
  if (agent && !agent.startsWith(MANDATE)) return { kind: 'agent', id: agent }
  const key = agent?.slice(MANDATE.length) || mandateKey
  return key ? { kind: 'mandate', id: key } : null
}

/** A turn request, and which of the service's operations it goes to. */
export interface TurnCall {
  readonly kind: 'manual' | 'agent' | 'mandate' | 'conversation'
  readonly id: string
  readonly body: ServerRecord
}

export interface TurnPieces {
  readonly send: SendRequest
  readonly conversationId: string
  readonly target: RunTarget | null
  readonly turn: ServerRecord
  readonly provenance: ServerRecord
  readonly firstTurn: ServerRecord
  readonly organizationId: string | null
  /** What an unsaved chat has answered. */
  readonly wire: Exclude<UnsavedWire, { kind: 'refuse' }> | null
  readonly sealedPrior: readonly ServerRecord[]
  readonly mandateTurn: SendRequest['mandateTurn']
}

/** The message as it travels: its words, or a list of its words and its other parts. */
function userInputOf(text: string, attachments: readonly ContentPart[] = []): string | readonly ContentPart[] {
  // Blank text is dropped only beside attachments: " " with one image gives a list of one part,
  // while " " alone travels as it is.
  if (attachments.length === 0) return text
  return [...(text.trim() === '' ? [] : [{ type: 'text', text }]), ...attachments]
}

const hasMessage = ({ text, attachments = [] }: SendRequest) => text.trim() !== '' || attachments.length > 0

/** Left out, since the service has already put them into the first turn. */
const FILLED_FIELDS = [
  'variables',
  'variable_resource_context',
  'variable_definitions',
  'prompt_blocks',
  'per_turn_variables',
]

function withoutFields(body: ServerRecord, names: readonly string[]): ServerRecord {
  return Object.fromEntries(Object.entries(body).filter(([name]) => !names.includes(name)))
}

const priorOf = ({ wire, sealedPrior }: TurnPieces) =>
  wire?.kind === 'filled' ? wire.prior.map((message) => ({ ...message })) : sealedPrior

function filledFirstTurn(wire: TurnPieces['wire']): ServerRecord {
  if (wire?.kind !== 'filled') return {}
  const { systemInstruction, wireSwaps } = wire.firstTurn
  return {
    first_turn_filled: true,
    ...withoutUndefined({ system_instruction: systemInstruction, wire_swaps: wireSwaps }),
  }
}

/** Where the turn belongs. The id goes along always: without it, a later turn would find no conversation. */
function manualConversation({ send, conversationId, wire }: TurnPieces): ServerRecord {
  // The order of these cases matters: `sealed` goes before a filled wire, and that before
  // `unsaved`. `ephemeral` counts only while there is no conversation id; with one, the turn is
  // stored.
  const { sealed, unsaved, ephemeral } = send
  const id = { conversation_id: conversationId }
  if (sealed) return { ...id, is_new: sealed.isNew(), store: 'sealed' }
  if (wire?.kind === 'filled') return { ...id, is_new: false, store: false, ...filledFirstTurn(wire) }
  const isNew = send.conversationId === null
  if (unsaved || (isNew && ephemeral)) return { ...id, is_new: true, store: false }
  return { ...id, is_new: isNew, store: true }
}

function manualBody(pieces: TurnPieces, definition: ManualDefinition, common: ServerRecord): ServerRecord {
  const { send, turn, provenance, firstTurn, wire } = pieces
  const { text, attachments, start } = send
  // A filled wire already carries its first turn, so template and definition stay out. Otherwise
  // an unsaved or sealed chat counts as first even when it has a conversation id.
  const isFirst = wire?.kind === 'filled' ? false : !!(send.unsaved || send.sealed) || send.conversationId === null
  const template = isFirst ? (definition.messages ?? []) : []
  const said = hasMessage(send) ? [{ role: 'user', content: userInputOf(text, attachments) }] : []
  const { tools = [], promptBlocks = [], agentId } = definition
  const first = {
    template_message_count: template.length,
    variable_definitions: definition.variableDefinitions,
    prompt_blocks: promptBlocks.length > 0 ? promptBlocks : undefined,
    system_instruction: definition.systemInstruction,
  }
  // Later spreads win, so the definition's settings are the weakest and cannot change where the
  // turn belongs. Undefined values are taken out first, or a missing model id would overwrite one
  // from the settings. Messages run from template to earlier ones to the new one.
  const body: ServerRecord = {
    ...definition.settings,
    ...turn,
    ...provenance,
    ...(isFirst && firstTurn),
    ...manualConversation(pieces),
    ...common,
    ...withoutUndefined({
      ai_model_id: definition.modelId,
      ...(agentId && { agent_id: agentId, is_version: definition.agentIsVersion === true }),
      response_format: definition.responseFormat,
      skill_config_replace: definition.skillConfig,
      messages: [...template, ...priorOf(pieces), ...said],
      ...(isFirst && first),
    }),
    initiation: start?.initiation ?? 'user',
  }
  if (tools.length === 0) return body
  // The body loses its own tool fields, but `joinToolsWire` is given the body that still has them,
  // so that it can join both.
  return { ...withoutFields(body, ['tools', 'tools_replace']), ...joinToolsWire(body, tools) }
}

function savedTurn(pieces: TurnPieces, common: ServerRecord, input: ServerRecord): TurnCall {
  const { send, conversationId, turn, provenance, mandateTurn } = pieces
  const initiation = send.start?.initiation ?? 'user'
  const body = { ...turn, ...provenance, ...common }
  // A retry comes before the mandate and carries no `input`, so it goes to the conversation even
  // when there is a `mandateTurn`.
  if (send.retry) return { kind: 'conversation', id: conversationId, body: { ...body, initiation, retry: true } }
  if (!mandateTurn) return { kind: 'conversation', id: conversationId, body: { ...body, ...input, initiation } }
  const { mandateKey, values } = mandateTurn
  const placed = { variables: { ...values }, conversation_id: conversationId, is_new: false, store: true }
  return { kind: 'mandate', id: mandateKey, body: { ...body, ...input, initiation, ...placed } }
}

function callOf(pieces: TurnPieces): TurnCall {
  const { send, conversationId, target, turn, provenance, firstTurn, organizationId, wire } = pieces
  const { sealed, unsaved, ephemeral, manual, start, text, attachments } = send
  const common = organizationId ? { organization_id: organizationId } : {}
  if (manual) return { kind: 'manual', id: '', body: manualBody(pieces, manual, common) }

  const said = { user_input: userInputOf(text, attachments) }
  // A start without a message leaves `user_input` out instead of sending an empty text. The sealed
  // and wire cases below use `said`, and so send it regardless.
  const input = start && !hasMessage(send) ? {} : said
  const isSaved = !sealed && !unsaved && send.conversationId !== null
  if (isSaved) return savedTurn(pieces, common, input)
  if (!target || target.kind === 'workflow') throw new Error('A first turn needs an agent or a mandate.')
  const first = { ...turn, ...provenance, ...firstTurn, conversation_id: conversationId }
  const last = { ...common, ...said, initiation: start?.initiation ?? 'user' }
  const prior = { prior_messages: priorOf(pieces) }
  if (sealed) {
    return {
      ...target,
      kind: target.kind,
      body: { ...first, is_new: sealed.isNew(), store: 'sealed', ...prior, ...last },
    }
  }
  if (wire?.kind === 'filled') {
    return { ...target, body: { ...first, is_new: false, store: false, ...prior, ...filledFirstTurn(wire), ...last } }
  }
  if (wire) return { ...target, body: { ...first, is_new: true, store: false, ...last } }
  const { initiation } = last
  const isKept = !ephemeral && !unsaved
  return { ...target, body: { ...first, is_new: true, store: isKept, ...common, ...input, initiation } }
}

export function turnCallOf(pieces: TurnPieces): TurnCall {
  const call = callOf(pieces)
  // Taken out at the very end, because `turn`, `firstTurn` and the other pieces may each have
  // brought such a field in.
  return pieces.wire?.kind === 'filled' ? { ...call, body: withoutFields(call.body, FILLED_FIELDS) } : call
}

/** The body with whatever the caller wants to be sent differently. */
export function withRequestOverrides(body: ServerRecord): ServerRecord {
  // Both steering fields are taken out of the body, and the overrides win: `{ a: 1,
  // request_overrides: { a: 2 } }` becomes `{ a: 2 }`. Overrides that are no record are dropped.
  const { request_overrides: overrides, route: _, ...rest } = body
  return isRecord(overrides) ? { ...rest, ...overrides } : rest
}

type RouteOverride = { readonly path: string | null } | { readonly refused: string }

/**
 * Every segment needs at least one permitted character and may not be "." or "..". So "/a/b.c"
 * passes, while "/a//b", "/a/", "/a/../b" and "/a?b" do not.
 */
const SERVER_PATH = /^(?:\/(?!\.{1,2}(?:\/|$))[\w.~-]+)+$/

/** Another address for the turn, which has to be a plain path of the server. */
export function checkRouteOverride(route: unknown, isManual: boolean): RouteOverride {
  // Anything but a text with content means no override, which is a null path and not a refusal.
  const given = typeof route === 'string' ? route.trim() : ''
  if (given === '') return { path: null }
  const path = given.startsWith('/') ? given : `/${given}`
  if (!SERVER_PATH.test(path)) return { refused: `"${given}" is not a server path` }
  if (isManual && /^\/ai\/(?:agents|conversations)\//.test(path)) {
    return { refused: `a manual run never goes to "${path}" (it looks the definition up server-side)` }
  }
  return { path }
}
