/*
 * Builds the parts of a turn that go to the service: attachments without repeats, context, client
 * facts, overrides and provenance. runTurn calls rowsWire before turnWire, which needs its result,
 * and checkReceipt once the turn has settled. The rules module is loaded on demand, and both
 * places that need it return early when there are no context rows.
 */
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { stableJson } from '@quendal/kit/stable-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { type ClientFacts, mergeClientFacts } from '../client-facts'
import { configOverridesWire } from '../context/model-choice'
import type { ResolvedContextRow } from '../context/rules'
import type { TurnExtras } from '../context/turn-extras'
import type { ContentPart, ManualDefinition, StartOptions } from '../engine/send-request'
import type { HandleFacts, StartFacts } from '../run'
import type { ServerRecord, TurnStore } from '../turn'
import { scopeWireOf } from './provenance'
import type { StartRequest, StartScope } from './request'

const loadRules = () => loadWithRecovery(() => import('../context/rules'))

export interface TurnTarget {
  readonly kind: HandleFacts['kind']
  /** Null for a new conversation. */
  readonly conversationId: string | null
  readonly mandateKey: string | null
  readonly agent?: string
  readonly manual?: ManualDefinition
  readonly retry?: boolean
  readonly organizationId?: string
  readonly client: ClientFacts | null
  readonly facts: StartFacts
}

/** The fields of a start that each single turn can have too. */
export type TurnOptions = Omit<StartRequest, 'initiation' | 'surfaceKey'>

/**
 * stableJson gives { b: 1, a: 2 } and { a: 2, b: 1 } the same key, so the order of fields does not
 * make two parts differ.
 */
const withoutMetadata = ({ metadata: _, ...part }: ContentPart) => stableJson(part)

/** The parts without repeats. Two that differ only in what is noted about them are the same. */
export function dedupeParts(parts: readonly ContentPart[]): readonly ContentPart[] {
  const seen = new Set<string>()
  return parts.filter((part) => {
    const key = withoutMetadata(part)
    if (seen.has(key)) return false
    seen.add(key)
    return true
  })
}

/**
 * Other fields of the client facts are dropped before sending. That includes an mcp field, which
 * clientWire sets from the turn's own list.
 */
const CLIENT_FIELDS = ['surface', 'binding_id', 'chat_input', 'reads', 'capabilities', 'state']

function clientWire(client: ClientFacts | null, extras: TurnExtras, mcp: readonly unknown[]): ClientFacts {
  const known = Object.entries(client ?? {}).filter(([name]) => CLIENT_FIELDS.includes(name))
  const { capabilities, state } = extras
  return {
    ...mergeClientFacts(Object.fromEntries(known), { capabilities, state }),
    ...(mcp.length > 0 && { mcp }),
  }
}

export const hasEntries = (record: ServerRecord | undefined): record is ServerRecord =>
  record !== undefined && Object.keys(record).length > 0

interface RowsWire {
  readonly context: ServerRecord
  readonly withheld: readonly string[]
}

/** Context values that bring rules of their own. */
export async function rowsWire(rows: readonly ResolvedContextRow[] = []): Promise<RowsWire> {
  if (rows.length === 0) return { context: {}, withheld: [] }
  const { buildContextWire, withheldKeys } = await loadRules()
  return { context: buildContextWire(rows), withheld: withheldKeys(rows) }
}

/** Looks whether the service has taken the context as it was sent. */
export async function checkReceipt({ contextRows, onContextMismatch }: TurnOptions, message: TurnStore): Promise<void> {
  const { contextReceipt } = message.getSnapshot()
  // Without a receipt there is nothing to compare, and that does not count as a mismatch.
  if (!contextRows?.length || !contextReceipt) return
  const { judgeContextReceipt } = await loadRules()
  const { mismatches, ruleLag } = judgeContextReceipt(contextRows, contextReceipt)
  if (mismatches.length === 0 && ruleLag.length === 0) return
  // A handler gets both lists. Without one, a rule lag alone passes silently and only mismatches
  // are logged.
  if (onContextMismatch) onContextMismatch(mismatches, ruleLag)
  else if (mismatches.length > 0) {
    console.warn("intelligence: the server's context receipt differs from the rows this run sent", mismatches)
  }
}

/** The turn's own fields, from what the caller gives and what the host puts under it. */
export function turnWire(target: TurnTarget, options: TurnOptions, extras: TurnExtras, rows: RowsWire): ServerRecord {
  const { context = {}, contextRows = [], modelOverrides, modelThisTurnOnly, compute } = options
  const rowKeys = contextRows.map(({ key }) => key)
  // A plain value gives way to a row of the same key, whether or not the row's value is sent. With
  // context { a: 1, b: 2 } and a row for b, only { a: 1 } is left here.
  const plain = Object.fromEntries(Object.entries(context).filter(([key]) => !rowKeys.includes(key)))
  const mcp = [...new Set([...(target.manual?.mcpServers ?? []), ...extras.mcp])]
  const client = clientWire(target.client, extras, mcp)
  // Later spreads win: rows over the caller's plain values, and those over the context from the
  // extras.
  const items = { ...extras.context, ...plain, ...rows.context }
  const overrides = configOverridesWire(modelOverrides, modelThisTurnOnly)
  // Empty pieces are left out instead of being sent as empty records, and the named fields replace
  // those of the same name in extras.fields.
  return {
    ...extras.fields,
    ...(hasEntries(client) && { client }),
    ...(hasEntries(items) && { context: items }),
    ...(rows.withheld.length > 0 && { context_withheld: rows.withheld }),
    ...(hasEntries(overrides) && { config_overrides: overrides }),
    ...(compute?.kind === 'sandbox' && { sandbox: compute.binding }),
  }
}

const PLACES = ['project_id', 'task_id', 'scope_ids']

/** A next turn may name another place than its run. The host's usual scope counts only where none is named. */
function withStartScope(provenance: StartOptions, own: StartScope | undefined, usual: unknown): StartOptions {
  const { scope = {} } = provenance
  if (own) {
    // All the places go, not just the ones named anew. A run in project 'p' and task 't' whose
    // turn names project 'other' must not keep task 't', which belongs to the old place.
    const rest = Object.entries(scope).filter(([name]) => !PLACES.includes(name))
    return { ...provenance, scope: { ...Object.fromEntries(rest), ...scopeWireOf({ scope: own }) } }
  }
  // One named place is enough to keep the usual scope out, so places from two sources are not
  // mixed.
  if (PLACES.some((name) => name in scope) || !isRecord(usual)) return provenance
  return { ...provenance, scope: { ...scope, ...scopeWireOf({ scope: usual }) } }
}

export function provenanceOfTurn(
  given: StartOptions,
  { facts }: TurnTarget,
  options: TurnOptions,
  usualScope: unknown,
) {
  const { clientTools, pageTools, tools } = options
  // An empty list is a choice and is kept; only undefined leaves the field out.
  const own = { ...(clientTools !== undefined && { clientTools }), ...(pageTools !== undefined && { pageTools }) }
  // Only a surface name of null turns page context off, undefined does not. For holdsAsksInStream,
  // false is passed on as well as true.
  return {
    ...withStartScope(given, options.scope, usualScope),
    ...(facts.surfaceName === null && { noPageContext: true }),
    ...(facts.noPerson && { noPerson: true }),
    ...(facts.holdsAsksInStream !== undefined && { holdsAsksInStream: facts.holdsAsksInStream }),
    toolAssembly: { facts: { ...facts }, own: { ...own, ...(tools !== undefined && { tools }) } },
  }
}
