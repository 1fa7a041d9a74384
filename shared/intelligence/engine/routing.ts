/*
 * Derives a flat account of where a posted turn went from the body as sent, the backend's facts
 * and the state of the run. It changes none of them and sends nothing. Details that are missing
 * become null or an empty list, so a turn can be described even without backend facts.
 */
import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { textsOf } from '../client-facts'
import type { RunProblem } from '../run/state'
import type { ServerRecord } from '../turn/state'
import type { BackendFacts } from './backend'

/** A turn request as it was posted. */
export interface SentRequest {
  readonly path: string
  readonly body: ServerRecord
  /** The variables whose values the screen has supplied. */
  readonly hostValueNames: readonly string[]
}

interface CarriedSandbox {
  readonly sandboxId: string
  readonly targetKind: string | null
  readonly baseUrl: string | null
  readonly workingDir: string | null
  readonly wakesOnFirstUse: boolean
  /**
   * Tells which of the two places in the body the sandbox was read from.
   */
  readonly carriedAs: 'sandbox' | 'client-state'
}

/** Where a turn went, for those who look into a run. */
interface RoutingFacts {
  readonly door: string
  readonly url: string | null
  readonly channel: string | null
  readonly locality: string | null
  readonly reach: string | null
  readonly agentId: string | null
  readonly sandbox: CarriedSandbox | null
  readonly capabilities: readonly string[]
  readonly toolNames: readonly string[]
  readonly sentAt: number
  /**
   * Comes from the backend's target, whereas sandbox comes from the posted body; the two are
   * reported side by side and not compared.
   */
  readonly rowBox: { readonly rowId: string; readonly kind: string | null } | null
  readonly boxFailure: Pick<RunProblem, 'kind' | 'message'> | null
}

/**
 * Only a problem of one of these kinds is reported as boxFailure; any other leaves it null.
 */
const BOX_FAILURES = ['sandbox_unavailable', 'device_offline']

/**
 * Without an id there is no sandbox to report, so the other fields are dropped with it. Empty
 * texts become null, and only a literal true counts as waking on first use.
 */
function readSandbox(value: unknown, carriedAs: CarriedSandbox['carriedAs']): CarriedSandbox | null {
  const text = (name: string) => textFieldOf(value, name) || null
  const sandboxId = text('sandbox_id')
  if (!sandboxId) return null
  return {
    sandboxId,
    targetKind: text('target_kind'),
    baseUrl: text('base_url'),
    workingDir: text('working_dir'),
    wakesOnFirstUse: fieldOf(value, 'wake_on_first_use') === true,
    carriedAs,
  }
}

/**
 * Tools without a name are left out, so the list can be shorter than the one that was sent.
 */
const namesOf = (tools: unknown) =>
  Array.isArray(tools) ? tools.map((tool) => textFieldOf(tool, 'name')).filter((name) => name !== '') : []

export function routingOf(
  { path, body }: SentRequest,
  facts: BackendFacts | null,
  run: { readonly agentId: string | null; readonly sentAt: number; readonly problem: RunProblem | null },
): RoutingFacts {
  const { target = null, locality = null, reach = null } = facts ?? {}
  const { client, sandbox, tools_replace: replacing, tools } = body
  const { problem } = run
  // Trailing slashes of the base URL are cut before the path is added, so a base ending in '//'
  // and the path '/x' meet with a single slash. A sandbox record in the body decides alone: if it
  // has no id the result is null, and the client state isn't tried. tools_replace is preferred
  // over tools in the same way.
  return {
    door: path,
    url: target ? `${target.baseUrl.replace(/\/+$/, '')}${path}` : null,
    channel: target?.channel ?? null,
    locality,
    reach,
    agentId: run.agentId,
    sandbox: isRecord(sandbox)
      ? readSandbox(sandbox, 'sandbox')
      : readSandbox(fieldOf(fieldOf(client, 'state'), 'sandbox-fs'), 'client-state'),
    capabilities: textsOf(fieldOf(client, 'capabilities')),
    toolNames: namesOf(replacing ?? tools),
    sentAt: run.sentAt,
    rowBox: target?.box ? { rowId: target.box.rowId, kind: target.box.kind ?? null } : null,
    boxFailure:
      problem && BOX_FAILURES.includes(problem.kind) ? { kind: problem.kind, message: problem.message } : null,
  }
}
