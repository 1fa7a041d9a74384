// Carries out one action of a surface, in the way that its declaration names. Nothing that fails here is thrown.
import { type ActionCaller, type ActionOptions, type ActionResult, appletRefusal } from '@quendal/applets/contract'
import type { FlatSurfaceAction } from '@quendal/kit/actions'
import { capture } from '@quendal/kit/actions/capture'
import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import { withoutUnseenTexts } from '@quendal/kit/unseen-text'
import { plainCopy } from '../host/plain-copy'
import type { SurfaceActionPorts } from '../host/ports'
import { intoTargetRefusal, type KeepOptions, keepActionResult, readRecordTarget } from './into-target'
import { callerRefusal, quotedLabel } from './may-start'
import { type Acting, runFailed, WAYS } from './ways'

export interface RunOptions extends KeepOptions, Pick<ActionOptions, 'confirm'> {
  readonly runId?: string
  readonly viewerId?: string | null
  readonly idempotencyKey?: string
  /** For a write into a target of the surface: the item, and what is done to it in place of a new value. */
  readonly itemIdentity?: unknown
  readonly ops?: unknown
  readonly signal?: AbortSignal
}

async function writeThroughDoor(
  { action, input, context }: Acting,
  door: NonNullable<SurfaceActionPorts['door']>,
  { itemIdentity, ops, signal }: RunOptions,
): Promise<ActionResult> {
  const request = {
    surfaceName: context.surfaceName,
    target: action.name,
    ...(action.itemType && { itemType: action.itemType }),
    ...(itemIdentity !== undefined && { itemIdentity }),
    ...(ops === undefined ? { value: input } : { ops }),
    by: context.by,
    runId: context.runId,
  }
  const answer = await door.write(request, signal)
  if (fieldOf(answer, 'status') !== 'refused') return { ok: true, data: answer }
  const [reason, message, remedy] = ['reason', 'sentence', 'remedy'].map((name) => textFieldOf(answer, name))
  const error = { code: reason || 'refused', message: message ?? '', retryable: reason === 'failed' }
  return { ok: false, error: { ...error, ...(remedy && { remedy }) } }
}

/**
 * Asks a person where the action needs approval, and answers the refusal when there is none. For its own actions the
 * server asks.
 */
async function approvalRefusal({ action, input, ports, context }: Acting): Promise<ActionResult | undefined> {
  const { name, label, description, policy, runs } = action
  const { by, surfaceName, runId } = context
  if (policy !== 'ask' || by === 'person' || runs === 'server') return undefined
  const quoted = quotedLabel(action)
  if (!ports.approvals) {
    const message = `${quoted} needs a person's approval, and there is no one to ask here.`
    return appletRefusal('needs_approval', message)
  }
  const question = { action: name, label, description, input: plainCopy(input), by, surfaceName, runId }
  if (await ports.approvals.ask(question)) return undefined
  return appletRefusal('declined', `${quoted} was not approved, so it did not run.`)
}

async function carryOut(acting: Acting, options: RunOptions): Promise<ActionResult> {
  const { action, ports } = acting
  if (action.source === 'write-target' && ports.door) return writeThroughDoor(acting, ports.door, options)
  const refusal = await approvalRefusal(acting)
  if (refusal) return refusal
  const runs = stringOrEmpty(action.runs)
  const way = ownValue(WAYS, runs)
  if (way) return way(acting)
  const message = `${quotedLabel(action)} runs as "${runs}", which nothing here knows how to run.`
  return appletRefusal('runs_unknown', message)
}

export async function runSurfaceAction(
  action: FlatSurfaceAction,
  given: unknown,
  by: ActionCaller,
  ports: SurfaceActionPorts,
  options: RunOptions = {},
): Promise<ActionResult> {
  const refusal = callerRefusal(action, by) ?? intoTargetRefusal(action, options)
  if (refusal) return refusal
  const { runId = `act-${crypto.randomUUID()}`, viewerId = null, idempotencyKey } = options
  const context = { runId, by, viewerId, surfaceName: action.declaredOn, policy: action.policy }
  try {
    // Whoever is asked agrees to what they see. What the applet's own page does goes nowhere.
    const input = action.runs === 'page' ? given : withoutUnseenTexts(given)
    const unconfirmed = await options.confirm?.(action, input)
    if (unconfirmed) return unconfirmed
    // It may run for minutes, in which people go on writing in the record.
    const target = readRecordTarget(options.into)
    const found = target && 'recordId' in target ? await options.records?.find(target.recordId) : undefined
    const result = await carryOut({ action, input, ports, context, idempotencyKey }, options)
    return result.ok ? await keepActionResult(action, result, { ...options, found }) : result
  } catch (failure) {
    capture(ports, failure, { action: action.name, runs: stringOrEmpty(action.runs), stage: 'run', runId })
    return runFailed(failure)
  }
}
