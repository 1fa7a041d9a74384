/*
 * Builds the next turn of a conversation from its last run and a request to continue. The request
 * is first mapped against the page if it carries a page scope. The target then comes mostly from
 * the run, the options from a fixed list of request fields, and the provenance from both.
 */
import type { StartOptions } from '../engine/send-request'
import type { ContinueRequest, NextTurn } from '../run'
import type { StartHost } from './host'
import { manualDefinitionWire } from './manual'
import { hasPageScope, withDeclarationsOf, withPageScope } from './page-scope'
import type { ManualRun } from './request'
import type { TurnOptions, TurnTarget } from './turn-wire'

/** The fields of a request to continue that go into the next turn. */
const CONTINUED = [
  'attachments',
  'context',
  'contextRows',
  'onContextMismatch',
  'surfaceName',
  'modelOverrides',
  'resources',
  'workingDocument',
  'settings',
  'modelThisTurnOnly',
  'clientTools',
  'pageTools',
  'tools',
  'pageContext',
  'contextSurfaces',
  'mcp',
  'skillConfig',
  'outputKinds',
  'contextPicks',
  'activeScopeTypeIds',
  'scope',
  'signal',
  'stopSignal',
  'onSent',
  'onResending',
  'statusOfflineLimitMs',
  'mandateTurn',
]

/** The request with what its page shows. The conversation has its variables already. */
async function withNextScope(host: StartHost, { conversationId, run, request }: NextTurn): Promise<ContinueRequest> {
  if (!hasPageScope(request)) return request
  // The mapping works on the shape of a start, so the text is wrapped as input. The wrapping, the
  // conversation id and the variables are taken off again below.
  const asked = { ...request, conversationId, input: { text: request.text } }
  const mapped = await withPageScope(host, withDeclarationsOf(asked, run.facts))
  const { conversationId: _, input: _input, variables: _variables, ...next } = mapped as ContinueRequest
  return next
}

/** The turn that goes on with a conversation. */
export async function nextTurn(
  host: StartHost,
  next: NextTurn,
): Promise<{ readonly target: TurnTarget; readonly options: TurnOptions; readonly provenance: StartOptions }> {
  const { conversationId, run } = next
  const request = await withNextScope(host, next)
  const { unsaved, sealed, facts = {} } = run
  const manual = request.manual === undefined ? run.manual : manualDefinitionWire(request.manual as ManualRun)
  const usualKind = manual ? 'manual' : 'conversation'
  // An unsaved or sealed run keeps its kind. Any other goes on as a conversation, even if an agent
  // start began it, unless there is a manual definition.
  const target: TurnTarget = {
    kind: unsaved || sealed ? run.kind : usualKind,
    conversationId,
    mandateKey: run.mandateKey,
    agent: run.agent,
    manual,
    organizationId: run.organizationId,
    client: run.client,
    facts: 'surfaceName' in request ? { ...facts, surfaceName: request.surfaceName as string | null } : facts,
  }
  // A request field that is missing from the list is dropped silently, so a new one has to be
  // added there to reach the turn.
  const carried = Object.entries(request).filter(([name]) => CONTINUED.includes(name))
  const options = {
    ...Object.fromEntries(carried),
    input: { text: request.text ?? '' },
    unsaved,
    sealed,
  } as TurnOptions
  const { initiation = 'user', sourceFeature } = request
  // The initiation is that of this turn and not of the run: it is "user" unless the request names
  // one. The source feature stays the run's unless a string replaces it.
  const provenance = {
    ...run.provenance,
    initiation,
    ...(typeof sourceFeature === 'string' && { sourceFeature }),
  }
  return { target, options, provenance }
}
