/*
 * Takes one send from request to a call that can be posted, or throws before anything is posted.
 * prepareTurn first checks the request and collects what page and host add to it, then passes the
 * gate, picks the backend and settles the identity, and joins the results in turnCallOf. The steps
 * communicate through the shared Sending: its record collects resume facts, transport, backend
 * facts and organization, and later steps read them back, so their order matters. The hostValues()
 * memory outlives a single send and tells later turns of a conversation what its first turn
 * settled.
 */
import type { OrvekTransport } from '@quendal/backend/transport'
import { isRecord } from '@quendal/kit/unknown-value'
import { joinedTexts, mergeClientFacts, PERSON_TOOLS } from '../client-facts'
import { NO_ORGANIZATION_SENTENCE, ORGANIZATION_CONTEXT_REQUIRED_CODE, SIGNED_OUT_SENTENCE } from '../refusals'
import { SIGNED_OUT_KIND } from '../run'
import type { ServerRecord } from '../turn'
import { withKnownOverrides } from './config-overrides'
import { hostValues, hostValuesFor } from './host-values'
import type { PrepareStep } from './problems'
import { clientFactsOfRun } from './resume-body'
import type { SendRequest, UnsavedWire } from './send-request'
import { type Sending, untilStopped } from './sending'
import { checkRouteOverride, parseRunTarget, type RunTarget, type TurnCall, turnCallOf } from './turn-body'

/** The send is refused before anything has left. */
export class SendRefused extends Error {
  override readonly name = 'SendRefused'

  constructor(
    readonly kind: string,
    message: string,
  ) {
    super(message)
  }
}

/** Something before the post has failed. */
export class NotPrepared extends Error {
  override readonly name = 'NotPrepared'

  constructor(
    readonly step: PrepareStep,
    cause: unknown,
  ) {
    // The original failure stays reachable as the cause, which is where the descriptions in
    // problems.ts look for server codes and timeouts.
    super('The message could not be made ready', { cause })
  }
}

/**
 * A null route stands for the default door.
 */
export interface PreparedTurn {
  readonly call: TurnCall
  readonly route: string | null
  readonly hostValueNames: readonly string[]
  readonly isHostFramed: boolean
}

/**
 * An unsaved or sealed conversation counts as first even when it has an id: conversationId 'c1'
 * with sealed set gives true, 'c1' alone gives false.
 */
const isFirstTurn = ({ conversationId, unsaved, sealed }: SendRequest) =>
  conversationId === null || !!unsaved || !!sealed

/**
 * Throws at the first rule that is broken. A target is demanded only for a first turn that isn't
 * manual; a follow-up turn passes with a null target.
 */
function refuseUnfit(request: SendRequest, target: RunTarget | null): void {
  const { manual, retry, text, attachments = [], conversationId, unsaved, sealed } = request
  const refuse = (sentence: string): never => {
    throw new SendRefused('invalid_request', sentence)
  }
  if (manual && retry) refuse('A manual run is answered through its own door: it has no retry.')
  // Text of nothing but whitespace counts as empty, yet one attachment is enough to make a
  // message.
  const isEmpty = text.trim() === '' && attachments.length === 0
  if (manual && conversationId !== null && isEmpty) refuse("A manual run's next turn needs a message.")
  if (retry && (conversationId === null || unsaved || sealed)) refuse('Only a saved chat can be answered again.')
  if (manual || !isFirstTurn(request)) return
  if (target?.kind === 'workflow') {
    refuse('A workflow runs through start({ workflowId }), not as a conversation turn.')
  }
  if (!target) refuse('Nothing to start: name a mandate, an agent or a workflow for a new conversation.')
}

/**
 * Fields of the turn that a resume request has to repeat. They are copied when the key is present,
 * and resumeBody drops those whose value is undefined.
 */
const PAGE_FIELDS = ['page_context', 'context_surfaces', 'context_picks', 'active_scope_type_ids']

/**
 * The turn, with what the page says of itself. It is also remembered, since a turn that is resumed has to say it again.
 */
function enriched({ core, request, record }: Sending, target: RunTarget | null): ServerRecord {
  const { surface, reads = [] } = core.options
  const { turn = {}, start = {} } = request
  const { noPageContext, noPerson, holdsAsksInStream, toolAssembly } = start
  const given = isRecord(turn.client) ? turn.client : {}
  // Spreading false or undefined adds nothing, so surface is absent when the host has none or the
  // start asks for no page context.
  const own = { ...(surface && !noPageContext && { surface }), reads }
  const client = mergeClientFacts(given, own, clientFactsOfRun(core, start)) ?? {}
  const user = isRecord(turn.user) ? turn.user : {}
  record.resume = {
    client,
    pageFields: Object.fromEntries(PAGE_FIELDS.filter((name) => name in turn).map((name) => [name, turn[name]])),
    agentId: target?.kind === 'agent' ? target.id : null,
    start: { noPageContext, noPerson, holdsAsksInStream, toolAssembly },
  }
  // The keys after the spread replace those of the turn. With noPerson the person tools are joined
  // to the names that user.remove already lists, so the caller's own removals survive.
  return {
    ...turn,
    ...(Object.keys(client).length > 0 && { client }),
    ...(noPerson && { user: { ...user, remove: joinedTexts(user.remove, PERSON_TOOLS) } }),
  }
}

interface FromHost {
  readonly firstTurn: ServerRecord
  readonly hostValueNames: readonly string[]
  readonly isHostFramed: boolean
  readonly mandateTurn: SendRequest['mandateTurn']
}

/** What the screen that embeds the mandate adds to the turn. */
function withHostValues(sending: Sending, target: RunTarget | null): FromHost {
  const { request, conversationId } = sending
  const { start = {}, manual, retry, mandateTurn, dryRun } = request
  const { startOnly: firstTurn = {}, hostValueNames = [] } = start
  // The answer for every case in which the host adds nothing: the caller's own values, passed
  // through.
  const given: FromHost = { firstTurn, hostValueNames, isHostFramed: false, mandateTurn }
  const memory = hostValues()
  const isFirst = isFirstTurn(request)
  const targetKey = target?.kind === 'mandate' ? target.id : undefined
  // A dry run must leave no trace in the shared memory, or a later real turn would read what a
  // preview wrote.
  const remember = (key: string | undefined) => {
    if (key && !dryRun) memory.conversationMandates.set(conversationId, key)
  }
  if (manual || retry) return given
  // A mandate turn that the caller brings itself wins over the host's values. Its key is still
  // remembered, so that later turns of the conversation find it.
  if (mandateTurn) {
    remember(mandateTurn.mandateKey)
    return given
  }

  const variables = isRecord(firstTurn.variables) ? firstTurn.variables : {}
  // Only the first turn carries the launcher's variables, so their names are kept per
  // conversation. A start with { topic, tone } stores ['topic', 'tone'], and the next turn reads
  // that list from memory.
  const launcherNames = isFirst ? Object.keys(variables) : (memory.launcherNames.get(conversationId) ?? [])
  if (isFirst && !dryRun && launcherNames.length > 0) memory.launcherNames.set(conversationId, launcherNames)
  const mandateKey = isFirst ? targetKey : memory.conversationMandates.get(conversationId)
  // Narrower than isFirst: a sealed conversation that already has an id is on its first turn but
  // isn't new.
  const isNew = request.conversationId === null
  const verdict = hostValuesFor({ mandateKey, isNew, launcherNames, isPreview: dryRun !== undefined })
  // Thrown before the mandate key is remembered, so a refused start doesn't tie the conversation
  // to that mandate.
  if (verdict.kind === 'refused') throw new SendRefused('host_refused', verdict.reason)
  // Done before the check for 'none', because a later turn may get host values even when this one
  // gets none.
  if (isFirst) remember(targetKey)
  if (verdict.kind === 'none' || !mandateKey) return given

  const { values, hostSuppliesContext } = verdict
  // Reached only when the verdict brings values for a known mandate; the earlier returns leave
  // giveBack as it was.
  sending.giveBack = verdict.giveBack
  const isHostFramed = hostSuppliesContext && !dryRun
  if (isHostFramed) memory.hostFramed.add(conversationId)
  // A later turn has no start variables to extend, so the values travel as a mandate turn instead.
  if (!isFirst) return { ...given, isHostFramed, mandateTurn: { mandateKey, values } }
  // On a first turn the values join the start variables. With launcher variables { a: 1 } and host
  // values { c: 4 } the start carries { a: 1, c: 4 }, and 'c' is added to hostValueNames.
  const names = Object.keys(values)
  return {
    ...given,
    isHostFramed,
    firstTurn: names.length > 0 ? { ...firstTurn, variables: { ...variables, ...values } } : firstTurn,
    hostValueNames: joinedTexts(
      hostValueNames,
      names.filter((name) => !launcherNames.includes(name)),
    ),
  }
}

/**
 * Stands in for the gate's answer when the gate fails, and also fills in a code or sentence that a
 * refusal leaves out.
 */
const UNCHECKED = {
  allowed: false,
  code: 'conversation_home_unknown',
  userMessage: "This chat couldn't be checked, so nothing was sent. Try again.",
}

/**
 * Without a gate every send passes; with one that throws or rejects, the send is refused.
 */
async function passGate({ core, request, stop }: Sending): Promise<void> {
  const { gate } = core.options
  if (!gate) return
  // An unsaved conversation is put to the gate as null, even if the request holds an id for it.
  const id = request.unsaved ? null : request.conversationId
  // The async wrapper turns a synchronous throw of the gate into a rejection, so the one catch
  // below covers both. That catch sits inside untilStopped and sees the gate's failures, not a
  // stop.
  const ask = async () => gate(id)
  const { allowed, code, userMessage } = await untilStopped(
    stop,
    ask().catch(() => UNCHECKED),
  )
  if (!allowed) throw new SendRefused(code ?? UNCHECKED.code, userMessage ?? UNCHECKED.userMessage)
}

async function chooseBackend({ core, request, record, conversationId, stop }: Sending): Promise<OrvekTransport> {
  if (core.options.backend) {
    const { unsaved, start } = request
    // The id is announced as new only if the request had none and the conversation isn't an
    // unsaved one.
    const isNew = request.conversationId === null && !unsaved
    const verdict = await untilStopped(
      stop,
      core.resolveBackend(unsaved ? null : (request.conversationId ?? null), 'send', {
        sourceFeature: start?.sourceFeature,
        ...(isNew && { newConversationId: conversationId }),
      }),
    )
    if (!verdict.allowed) throw new SendRefused(verdict.code, verdict.userMessage)
    // Written to the record after the verdict allowed the send. transportOf(record) and
    // withKnownOverrides rely on these fields, so prepareTurn has to choose the backend before it
    // applies the overrides.
    record.transport = verdict.transport
    record.backend = verdict.facts
    core.rememberTransport(conversationId, verdict.transport)
  }
  return core.transportOf(record)
}

async function identify({ core, request, stop }: Sending): Promise<string | null> {
  const { ensureIdentity, context } = core.options
  const makeIdentity = async () => ensureIdentity?.() ?? null
  // A stop is passed on as it is; any other failure becomes a NotPrepared with step 'guest', which
  // selects the guest sentences in problems.ts.
  const identity = await untilStopped(stop, makeIdentity()).catch((failure: unknown) => {
    throw stop.aborted ? failure : new NotPrepared('guest', failure)
  })
  // A freshly minted identity brings its own organization, so the context isn't asked. If it names
  // none, the context is asked after all.
  const minted = identity?.minted ? identity.organizationId : null
  const who = minted ? {} : await untilStopped(stop, context())
  // The request's choice comes first, then the minted one, then the context's: 'o1' in the request
  // beats a minted 'o2'. An empty string falls through to the next.
  const organizationId = request.organizationId || minted || who.organizationId || null
  // A visitor passes both checks, so the result can be null for a visitor without an organization.
  if (!identity && !who.userId && !who.visitor) throw new SendRefused(SIGNED_OUT_KIND, SIGNED_OUT_SENTENCE)
  if (!organizationId && !who.visitor) {
    throw new SendRefused(ORGANIZATION_CONTEXT_REQUIRED_CODE, NO_ORGANIZATION_SENTENCE)
  }
  return organizationId
}

/** Begins to ask the host's sources. The turn goes without those that can't be read. */
async function readSources({ core, request }: Sending, agentId: string | null) {
  const { conversationId, start } = request
  const unchanged = (turn: ServerRecord) => turn
  try {
    const sources = start?.noPageContext ? null : await core.turnSources()
    if (!sources) return unchanged
    const { initiation } = start ?? {}
    const contribution = await sources.reader.collect({ conversationId, agentId, phase: 'start', initiation })
    return (turn: ServerRecord) => sources.applyTurnContribution(turn, contribution)
  } catch (failure) {
    const without = 'this start request went without them'
    console.error(`intelligence engine: the host's turn sources could not be read; ${without}`, failure)
    return unchanged
  }
}

/**
 * The start's sourceFeature takes precedence over the app's, and scope is spread last, so its keys
 * win over those above.
 */
function provenanceOf({ core, request }: Sending): ServerRecord {
  const { app = {}, followUps } = core.options
  const { sourceFeature = app.sourceFeature, scope } = request.start ?? {}
  return {
    ...(app.sourceApp && { source_app: app.sourceApp }),
    ...(sourceFeature && { source_feature: sourceFeature }),
    ...(followUps && { follow_ups: true }),
    ...scope,
  }
}

/**
 * A refused override doesn't stop the send: it is logged, and null sends the turn to the default
 * door.
 */
function routeOf({ request }: Sending): string | null {
  const override = checkRouteOverride(request.turn?.route, request.manual !== undefined)
  if ('path' in override) return override.path
  console.warn(`[agent-chat send] route override ignored: ${override.refused}; posting to the default door.`)
  return null
}

/**
 * Only an unsaved conversation can supply a wire. The refusing kind is thrown here, which is why
 * the return type can leave it out.
 */
function readWire({ unsaved }: SendRequest): Exclude<UnsavedWire, { kind: 'refuse' }> | null {
  const wire = unsaved?.wire?.() ?? null
  if (wire?.kind === 'refuse') throw new SendRefused('server_error', wire.reason)
  return wire
}

/** Makes the turn ready to be posted. Whatever the host does wrong here is no more than a message that wasn't sent. */
export async function prepareTurn(sending: Sending): Promise<PreparedTurn> {
  const { core, request, record, conversationId, stop } = sending
  const target = parseRunTarget(request.agent, core.options.mandateKey)
  // Comes before enriched, so that an unfit request leaves record.resume untouched.
  refuseUnfit(request, target)
  const turn = enriched(sending, target)
  // Started here and awaited near the end, so that the reading overlaps with the gate, the backend
  // and the identity.
  const sources = readSources(sending, record.resume?.agentId ?? null)
  const fromHost = withHostValues(sending, target)
  const route = routeOf(sending)
  await passGate(sending)
  const wire = readWire(request)
  await chooseBackend(sending)
  const organizationId = await identify(sending)
  record.organizationId = organizationId
  // The first fallback covers a request that isn't sealed, the second a prior that resolves to
  // nothing.
  const sealedPrior = (await untilStopped(stop, request.sealed?.prior() ?? [])) ?? []
  const withSources = (await untilStopped(stop, sources))(turn)
  const known = withKnownOverrides(withSources, core.transportOf(record), record.backend ?? {})
  const { firstTurn, mandateTurn, hostValueNames, isHostFramed } = fromHost
  const call = turnCallOf({
    send: request,
    conversationId,
    target,
    turn: await untilStopped(stop, known),
    provenance: provenanceOf(sending),
    firstTurn,
    organizationId,
    wire,
    sealedPrior,
    mandateTurn,
  })
  return { call, route, hostValueNames, isHostFramed }
}
