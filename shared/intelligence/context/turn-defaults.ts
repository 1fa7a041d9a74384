/*
 * Fills the gaps in a turn request from a function that the host may supply, and tells a preview
 * which tools those defaults would bring. The preview runs the same filling over an empty request,
 * then sends the result through `toolsWire`, which settles duplicates and replacement. A host
 * function that throws costs only its defaults, on both paths.
 */
import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../turn/state'
import { type TurnTools, toolsWire } from './tools-wire'

/** Answers the fields that the host adds to each turn that lacks them. */
export type ReadTurnDefaults = (facts: ServerRecord) => ServerRecord | null | undefined

/** The record, with the defaults for the fields that it lacks. */
function filled<Filled extends object>(base: Filled, defaults: ServerRecord): Filled {
  const own = base as ServerRecord
  // Null counts as a decision and stays, while undefined is a gap. Only own fields count, so a
  // default named `toString` still gets in.
  const missing = Object.entries(defaults).filter(
    ([name, value]) => value !== undefined && ownValue(own, name) === undefined,
  )
  return { ...base, ...Object.fromEntries(missing) }
}

export function withTurnDefaults<Request extends object>(
  read: ReadTurnDefaults | undefined,
  base: Request,
  facts: ServerRecord,
): Request {
  let defaults: ServerRecord | null | undefined
  try {
    defaults = read?.(facts)
  } catch (failure) {
    console.error("intelligence: the host's turnDefaults threw; this turn goes without them", failure)
  }
  if (!defaults) return base
  const settings = fieldOf(base, 'settings')
  const { settings: usual } = defaults
  const all = filled(base, defaults)
  // Settings are filled one level deeper, because `filled` alone would keep `{ followUps: false }`
  // whole and lose a default `debug: 1` beside it.
  return isRecord(settings) && isRecord(usual) ? { ...all, settings: filled(settings, usual) } : all
}

/** The page's tool for writing into the surfaces that are open. */
const SURFACE_WRITE_TOOL = 'apply_surface_write'

export interface PreviewTools {
  readonly live_tool_names?: readonly string[]
  readonly live_write_targets?: readonly string[]
  readonly client_state?: ServerRecord
}

const isName = (value: unknown): value is string => typeof value === 'string' && value !== ''

/** What a preview of a turn says of the tools that the page would offer. */
export function pageToolsForPreview(read: ReadTurnDefaults | undefined, facts: ServerRecord): PreviewTools {
  const defaults: TurnTools & { clientState?: unknown } = withTurnDefaults(read, {}, facts)
  const { tools = [], tools_replace: replacing = [] } = toolsWire(defaults)
  // `toolsWire` answers at most one of the two lists, so joining them just picks the one in use.
  const offered = [...tools, ...replacing]
  const names = [...new Set(offered.map(({ name }) => name).filter(isName))]
  const write = offered.find((tool) => textFieldOf(tool, 'name') === SURFACE_WRITE_TOOL)
  const targets = fieldOf(fieldOf(fieldOf(write?.input_schema, 'properties'), 'target'), 'enum')
  const writeTargets = Array.isArray(targets) ? targets.filter(isName) : []
  const { clientState } = defaults
  return {
    ...(names.length > 0 && { live_tool_names: names }),
    ...(writeTargets.length > 0 && { live_write_targets: writeTargets }),
    ...(isRecord(clientState) && Object.keys(clientState).length > 0 && { client_state: { ...clientState } }),
  }
}
