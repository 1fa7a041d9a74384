/*
 * Builds the body that goes with a run when it continues after its tool calls. What the send
 * remembered in record.resume is merged with what the page can do now, then the host's sources,
 * the page fields and the assembled tools are added. A failure caught while reading sources or
 * assembling tools is logged and costs only that part, so the run can still go on.
 */
import { isRecord } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { type ClientFacts, mergeClientFacts, PERSON_HOLD_READ } from '../client-facts'
import { type TurnTools, toolsWire } from '../context/tools-wire'
import { withTurnDefaults } from '../context/turn-defaults'
import type { RunStore } from '../run'
import { CLIENT_TOOLS_CAPABILITY } from '../tool-calls/client-tools'
import type { ServerRecord } from '../turn'
import type { EngineCore } from './core'
import type { ResumeFacts, RunRecord } from './run-record'

/** What the page can do for the tools of a run. */
export function clientFactsOfRun(core: EngineCore, start: ResumeFacts['start'] = {}): ClientFacts {
  const { reads, capabilities } = core.delegation.facts()
  // noPerson overrules everything. Otherwise the start's choice counts before the host's option,
  // so an explicit false in the start beats true in the options.
  const holdsAsks = !start.noPerson && (start.holdsAsksInStream ?? core.options.holdsAsksInStream ?? false)
  return {
    reads: reads.filter((read) => holdsAsks || read !== PERSON_HOLD_READ),
    ...(capabilities && { capabilities }),
  }
}

/** The tools that the page offers now, as a start of this conversation would name them. */
function assembledTools({ options }: EngineCore, { resume }: RunRecord, conversationId: string | null): ServerRecord {
  const assembly = resume?.start.toolAssembly
  if (!assembly || !options.turnDefaults || conversationId === null) return {}
  try {
    // The conversation id is spread last and replaces any that the remembered facts hold.
    const defaults = options.turnDefaults({ ...assembly.facts, conversationId })
    return { tools_assembled: true, ...toolsWire(withTurnDefaults(() => defaults, assembly.own, {})) }
  } catch (failure) {
    console.error("intelligence engine: the host's turnDefaults threw; this resume request names no tools", failure)
    return {}
  }
}

/** A run that this page has only joined may still call the tools that the page offers. */
function offersClientTools({ options }: EngineCore, conversationId: string | null): boolean {
  const usual: TurnTools = withTurnDefaults(options.turnDefaults, {}, { conversationId })
  return (usual.clientTools ?? []).length > 0
}

/** What goes along when a turn goes on after its tool calls were answered. */
export async function resumeBody(core: EngineCore, run: RunStore, record: RunRecord): Promise<ServerRecord> {
  const { surface, reads = [] } = core.options
  const { resume } = record
  // The run's id comes first; the record's serves while the run has none.
  const conversationId = run.getSnapshot().conversationId ?? record.conversationId
  // Used only if nothing was remembered, as for a run that this page joined without having sent
  // it.
  const own = { ...(surface && { surface }), ...(reads.length > 0 && { reads }) }
  // record.send is missing on a run this page didn't send; just then the capability for client
  // tools is added from what the page offers now.
  const hasTools = !record.send && offersClientTools(core, conversationId)
  const tools = hasTools ? { capabilities: [CLIENT_TOOLS_CAPABILITY] } : null
  const client = mergeClientFacts(resume?.client ?? own, clientFactsOfRun(core, resume?.start), tools)
  let body: ServerRecord = isRecord(client) && Object.keys(client).length > 0 ? { client } : {}
  if (conversationId !== null && !resume?.start.noPageContext) {
    try {
      const sources = await core.turnSources()
      const asked = { conversationId, agentId: resume?.agentId ?? null, phase: 'resume' } as const
      // The body is assigned after both calls succeed, so a failure leaves it with the client
      // facts alone.
      if (sources) body = sources.applyTurnContribution(body, await sources.reader.collect(asked))
    } catch (failure) {
      const without = 'this resume request went without them'
      console.error(`intelligence engine: the host's turn sources could not be read; ${without}`, failure)
    }
  }
  // Later spreads win: assembled tools replace page fields of the same name, and those replace
  // what the sources put in.
  return { ...body, ...withoutUndefined(resume?.pageFields ?? {}), ...assembledTools(core, record, conversationId) }
}
