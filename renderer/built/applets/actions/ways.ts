/*
 * Carries out one action of an applet in the way its declaration names: at the server, as a job,
 * as navigation, through the page's own actions or through an overlay. The ways share `Acting` as
 * their input and answer with an `ActionResult`; a port that the page lacks gives an `unavailable`
 * refusal. Where a target has placeholders, the server, job and navigation ways fill them from the
 * input first and refuse if values are missing. The server can also hand an action back to the
 * page, which then runs it as a client action. Failures that no way turns into a refusal are left
 * to the caller.
 */
import {
  type ActionCaller,
  type ActionResult,
  type AppletRefusal,
  appletRefusal,
  toAppletError,
} from '@quendal/applets/contract'
import { isSafeAddress } from '@quendal/code-runtime/stored-page/safe-address'
import type { FlatSurfaceAction } from '@quendal/kit/actions'
import { fieldOf, isRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import { plainCopy } from '../host/plain-copy'
import type { SurfaceActionPorts } from '../host/ports'
import { fillAddress, fillTarget, hasPlaceholder } from './fill-target'
import { quotedLabel } from './may-start'

/** One run of an action. */
export interface Acting {
  readonly action: FlatSurfaceAction
  readonly input: unknown
  readonly ports: SurfaceActionPorts
  readonly context: {
    readonly runId: string
    readonly by: ActionCaller
    readonly viewerId: string | null
    readonly surfaceName: string
    /**
     * Reaches only the page's own actions, as part of the context. The server and job ways send
     * the policy of the action itself.
     */
    readonly policy: unknown
  }
  /**
   * Used by the server way alone.
   */
  readonly idempotencyKey?: string
}

type Way = (acting: Acting) => Promise<ActionResult>

const unavailable = (action: FlatSurfaceAction, what: string) =>
  appletRefusal('unavailable', `${quotedLabel(action)} needs ${what}, which this page doesn't offer.`)

/**
 * Marked as retryable, unlike the refusals for missing ports or inputs.
 */
export function runFailed(failure: unknown): AppletRefusal {
  const { message, diagnostic } = toAppletError(failure)
  return appletRefusal('run_failed', message, { retryable: true, diagnostic })
}

const inputMissing = (action: FlatSurfaceAction, names: readonly string[]) =>
  appletRefusal('input_missing', `${quotedLabel(action)} needs ${names.join(', ')}.`)

/**
 * Adds `needs` only for an array with something in it, so callers can pass whatever the failure
 * held.
 */
const withNeeds = ({ ok, error }: AppletRefusal, needs: unknown): ActionResult =>
  Array.isArray(needs) && needs.length > 0 ? { ok, error: { ...error, needs } } : { ok, error }

/** Only addresses that a link may lead to: agents and pages fill them too. */
async function openPage({ action, ports }: Acting, address: string): Promise<ActionResult> {
  if (!ports.overlay) return unavailable(action, 'navigation')
  if (!isSafeAddress(address)) {
    return appletRefusal('target_missing', `${quotedLabel(action)} names no page to open.`)
  }
  try {
    await ports.overlay.navigate(address)
    return { ok: true, data: { to: address } }
  } catch (failure) {
    // The port has reported it.
    return runFailed(failure)
  }
}

/** What the page around the applet does. Whatever is no step of navigation is the name of an overlay. */
async function runClientAction(acting: Acting, name: string, input: unknown): Promise<ActionResult> {
  const { action, ports } = acting
  // Tested before the overlay names, so no overlay called `navigate` can be opened this way.
  if (name === 'navigate') return openPage(acting, textFieldOf(input, 'path'))
  if (!ports.overlay) return unavailable(action, 'navigation')
  if (name === 'close') ports.overlay.close()
  else if (!ports.overlay.open(name, input)) {
    return appletRefusal('not_supported', `${quotedLabel(action)} can't be opened from an Applet yet.`)
  }
  return { ok: true, data: null }
}

const server: Way = async (acting) => {
  const { action, input, ports, context, idempotencyKey } = acting
  if (!ports.serverActions) return unavailable(action, 'server actions')
  // An action without a target is run under its own name.
  const name = fillTarget(stringOrEmpty(action.target) || action.name, input)
  if ('missing' in name) return inputMissing(action, name.missing)
  // For a `catalog` action neither surface name nor policy is sent.
  const isDeclared = action.source !== 'catalog'
  const result = await ports.serverActions.run({
    name: name.text,
    input: plainCopy(input),
    by: context.by,
    ...(isDeclared && { surface_name: context.surfaceName }),
    ...(isDeclared && typeof action.policy === 'string' && { policy: action.policy }),
    ...(idempotencyKey && { idempotencyKey }),
  })
  // The server has left this step to the page, so the result is that of the page and not of the
  // request.
  if (result.status === 'client') return runClientAction(acting, result.client.action, result.client.input)
  // A run that has only started also counts as ok. The applet has to read `data.status` to tell it
  // from a finished one.
  if (result.status !== 'refused') return { ok: true, data: result }
  const isAsking = result.code === 'inputs_required'
  // Codes of declared actions are reduced to `refused`, except `inputs_required`, which the applet
  // can act on. A refusal with the code `busy` stays `busy` for a catalog action and becomes
  // `refused` for a declared one.
  const code = (isAsking || !isDeclared) && result.code ? result.code : 'refused'
  const message = result.message || `${quotedLabel(action)} was refused.`
  return withNeeds(appletRefusal(code, message), result.missing)
}

const NEEDS_INPUTS = ['mandate_inputs_rejected', 'inputs_required']

const mandate: Way = async ({ action, input, ports, context }) => {
  if (!ports.mandates) return unavailable(action, 'running a job')
  const target = stringOrEmpty(action.target)
  if (!target) return appletRefusal('target_missing', `${quotedLabel(action)} names no job to run.`)
  const alias = fillTarget(target, input)
  if ('missing' in alias) return inputMissing(action, alias.missing)
  // If the input fills the job's name, the variables are kept apart under `variables`; otherwise
  // the whole input is the variables. So `{ a: 1 }` goes to a fixed target as it is, but to a
  // target with a placeholder it must come as `{ variables: { a: 1 } }`.
  const given = plainCopy(hasPlaceholder(target) ? fieldOf(input, 'variables') : input)
  const userInput = textFieldOf(input, 'userInput')
  try {
    const data = await ports.mandates.run({
      alias: alias.text,
      variables: isRecord(given) ? given : {},
      ...(userInput && { userInput }),
      by: context.by,
      policy: action.policy,
    })
    return { ok: true, data }
  } catch (failure) {
    // Only a lack of inputs is turned into a refusal here. Everything else is thrown on unchanged.
    if (!NEEDS_INPUTS.includes(textFieldOf(failure, 'code'))) throw failure
    const layers = [failure, fieldOf(failure, 'details'), fieldOf(failure, 'detail')]
    // The first array called `missing` wins, from the failure itself, then `details`, then
    // `detail`. `needs` is the last resort, and `withNeeds` drops it if it is no array.
    const named = layers.map((layer) => fieldOf(layer, 'missing')).find(Array.isArray) ?? fieldOf(failure, 'needs')
    return withNeeds(appletRefusal('inputs_required', textFieldOf(failure, 'message')), named)
  }
}

const navigate: Way = async (acting) => {
  const { action, input, ports } = acting
  // `openPage` checks this too, but here it comes before the inputs, so nobody is asked for values
  // that a page without navigation can't use.
  if (!ports.overlay) return unavailable(action, 'navigation')
  const address = fillAddress(stringOrEmpty(action.target), input)
  return 'missing' in address ? inputMissing(action, address.missing) : openPage(acting, address.text)
}

/**
 * Input and context are passed on as they are, and the page's dispatcher gives the result itself.
 */
const page: Way = async ({ action, input, ports, context }) =>
  ports.pageActions
    ? ports.pageActions.dispatch(action.name, input, context)
    : unavailable(action, "this page's actions")

/**
 * With the target `navigate` this opens the page that the input's `path` names; with another it
 * closes or opens an overlay.
 */
const client: Way = (acting) => {
  const { action, input } = acting
  return runClientAction(acting, stringOrEmpty(action.target) || action.name, input)
}

/** By what an action's declaration says of how it `runs`. */
export const WAYS: Readonly<Record<string, Way>> = { server, mandate, navigate, page, client }
