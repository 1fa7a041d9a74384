/*
 * Turns the options a caller sends beside a message into plain records in wire form.
 * `turnExtrasWire` splits resources into message parts and context entries, adds the working
 * documents to that context, and leaves the remaining options to `fieldsOf`. That function joins
 * what `settingsWire`, `toolsWire` and `pageContextWire` return into one record of snake_case
 * fields without the undefined ones. Nothing is kept between calls. Copies go one level deep, so
 * nested values are still shared with the caller.
 */
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { CLIENT_TOOLS_CAPABILITY } from '../tool-calls/client-tools'
import type { ServerRecord } from '../turn/state'
import type { ModelChoice } from './model-choice'
import type { PageContextRule } from './page-context'
import { type TurnTools, toolsWire } from './tools-wire'
import { type WorkingDocument, workingDocumentEntry } from './working-document'

/** What a turn takes along beside its message, in the form in which it travels. */
export interface TurnExtras {
  /** Files and other parts of the message. */
  readonly parts: readonly ServerRecord[]
  /** Context items by their key. */
  readonly context: ServerRecord
  /** Further fields of the turn request. */
  readonly fields: ServerRecord
  /**
   * Repeats are dropped through a `Set`, so two equal objects both stay unless they are the same
   * object.
   */
  readonly mcp: readonly unknown[]
  /** What the page can do for the agent. */
  readonly capabilities: readonly string[]
  /** The state of these capabilities. */
  readonly state: ServerRecord
}

/** A part of the message, or a file that the agent may look up. */
type TurnResource = { readonly part: ServerRecord } | { readonly fileId: string; readonly reference: ServerRecord }

interface TurnSettings {
  readonly followUps?: boolean
  readonly blockMode?: boolean
  readonly snapshot?: unknown
  readonly memory?: boolean
  readonly memoryScope?: string
  readonly memoryModel?: string
  readonly memoryOfferingId?: string
  readonly cacheBypass?: ServerRecord
  readonly writableVariables?: readonly string[]
  readonly allowContextCreate?: boolean
  readonly user?: unknown
  readonly debug?: unknown
  readonly maxIterations?: number
  readonly maxRetriesPerIteration?: number
}

export interface TurnExtrasRequest extends TurnTools {
  readonly resources?: readonly TurnResource[]
  readonly workingDocument?: WorkingDocument | readonly WorkingDocument[]
  readonly settings?: TurnSettings
  readonly modelThisTurnOnly?: ModelChoice
  readonly pageContext?: PageContextRule
  readonly contextSurfaces?: ServerRecord
  readonly mcp?: readonly unknown[]
  readonly skillConfig?: unknown
  readonly outputKinds?: readonly string[]
  readonly contextPicks?: readonly ServerRecord[]
  readonly activeScopeTypeIds?: readonly string[]
  readonly clientState?: ServerRecord
}

/**
 * The first two flags travel only when they are exactly true, while `memory: false` and
 * `allowContextCreate: false` are kept and sent as false. Absent options stay in the record as
 * undefined until `fieldsOf` strips them.
 */
function settingsWire(settings: TurnSettings): ServerRecord {
  const { memory, memoryModel } = settings
  // A scope needs memory switched on, and an offering id needs a memory model. So `{ memory:
  // false, memoryScope: 'x' }` gives `memory: false` and no scope.
  return {
    follow_ups: settings.followUps === true || undefined,
    block_mode: settings.blockMode === true || undefined,
    snapshot: settings.snapshot,
    memory,
    memory_scope: memory ? settings.memoryScope : undefined,
    memory_model: memoryModel,
    memory_offering_id: memoryModel === undefined ? undefined : settings.memoryOfferingId,
    cache_bypass: settings.cacheBypass && { ...settings.cacheBypass },
    writable_variables: settings.writableVariables && [...settings.writableVariables],
    allow_context_create: settings.allowContextCreate,
    user: settings.user,
    debug: settings.debug,
    max_iterations: settings.maxIterations,
    max_retries_per_iteration: settings.maxRetriesPerIteration,
  }
}

function pageContextWire({ mode, withheld, surface }: PageContextRule): ServerRecord {
  // An empty `withheld` list is truthy and travels as `[]`, whereas an absent one leaves no key at
  // all.
  return { mode, ...(withheld && { withheld: [...withheld] }), ...(surface && { surface }) }
}

function fieldsOf(request: TurnExtrasRequest): ServerRecord {
  const { settings = {}, pageContext, contextSurfaces = {}, outputKinds, contextPicks, activeScopeTypeIds } = request
  // Later keys win over earlier ones, so a field from `toolsWire` would replace a setting of the
  // same name. Empty context surfaces are left out, but an empty `outputKinds` or
  // `activeScopeTypeIds` still travels as `[]`.
  return withoutUndefined({
    ...settingsWire(settings),
    model_this_turn_only: request.modelThisTurnOnly ? true : undefined,
    ...toolsWire(request),
    page_context: pageContext && pageContextWire(pageContext),
    context_surfaces: Object.keys(contextSurfaces).length > 0 ? { ...contextSurfaces } : undefined,
    skill_config: request.skillConfig,
    output_kinds: outputKinds && [...outputKinds],
    context_picks: contextPicks?.map((pick) => ({ ...pick })),
    active_scope_type_ids: activeScopeTypeIds && [...activeScopeTypeIds],
  })
}

export function turnExtrasWire(request: TurnExtrasRequest): TurnExtras {
  const { resources = [], workingDocument = [], mcp = [], clientTools = [], clientState } = request
  // A resource with `fileId` "f1" gets the key `resource_file_f1`. If a file is listed twice, the
  // later reference replaces the earlier one in the context.
  const files = resources.flatMap((resource) =>
    'part' in resource ? [] : [[`resource_file_${resource.fileId}`, resource.reference] as const],
  )
  // A single working document and a list of them are both flattened to a list. They follow the
  // files, so on an equal key the document wins, and of two scratchpads without an `attachedId`
  // the last one remains.
  return {
    parts: resources.flatMap((resource) => ('part' in resource ? [resource.part] : [])),
    context: Object.fromEntries([...files, ...[workingDocument].flat().map(workingDocumentEntry)]),
    fields: fieldsOf(request),
    mcp: [...new Set(mcp)],
    capabilities: clientTools.length > 0 ? [CLIENT_TOOLS_CAPABILITY] : [],
    state: { ...clientState },
  }
}
