/*
 * Runs an action by its id and turns every outcome into a result envelope. The registry looks the
 * action up in the caller's context, then its `invoke` gets the input, the ports and the signal.
 * Failures of the action itself are captured and notified, unless the caller has aborted; a mere
 * miss is only answered.
 */
import { fieldOf } from '../../values/unknown-value'
import { capture } from './capture'
import { type ActionContext, createActionContext } from './context'
import type { ActionRegistry } from './registry'
import type { Action, ActionPorts, ActionResult } from './types'

interface InvokeOptions {
  readonly ports: ActionPorts
  readonly context?: ActionContext
  readonly signal?: AbortSignal
}

const failure = (code: string, message: string, retryable: boolean): ActionResult => ({
  ok: false,
  error: { code, message, retryable },
})

function isEnvelope(answer: unknown): answer is ActionResult {
  const ok = fieldOf(answer, 'ok')
  // A failure needs a message to count as an envelope; the data of a success isn't looked at.
  return ok === true || (ok === false && typeof fieldOf(fieldOf(answer, 'error'), 'message') === 'string')
}

/** Runs an action by its id. It always answers a result. */
export async function invokeAction(
  registry: ActionRegistry,
  id: string,
  input: unknown,
  { ports, context = createActionContext(), signal = new AbortController().signal }: InvokeOptions,
): Promise<ActionResult> {
  // A look-up that throws becomes the same word that the registry answers when a provider fails,
  // so one branch serves both. The registry has captured the provider's failure already.
  const action = await registry.lookUp(id, context).catch((error: unknown) => {
    capture(ports, error, { actionId: id, stage: 'get' })
    return 'lookup_failed' as const
  })
  if (action === 'lookup_failed') return failure(action, `Couldn't look up "${id}".`, true)
  if (action === 'not_registered') return failure(action, `No action registered for "${id}".`, false)
  if (!action.invoke) return failure('not_invocable', `"${id}" runs only from a menu, not by id.`, false)

  const label = typeof action.label === 'string' ? action.label : id
  function failed(error: unknown, retryable: boolean): ActionResult {
    // What the caller called off is no news to anybody.
    if (!signal.aborted) {
      capture(ports, error, { actionId: id, stage: 'invoke' })
      try {
        ports.notify?.error("Didn't finish", `${label}: try again, or send feedback`)
      } catch {
        // The caller still gets the failure, and it has been captured.
      }
    }
    // An error with an empty message falls back to the label, too.
    return failure('action_failed', (error instanceof Error && error.message) || `${label} did not finish.`, retryable)
  }

  try {
    // Awaited inside the try, so that a rejection is caught like a throw.
    const answer: unknown = await action.invoke(input, { ports, context, signal })
    if (isEnvelope(answer)) return answer
    return failed(new Error(`"${id}" answered without a result envelope ({ ok, data } | { ok: false, error }).`), false)
  } catch (error) {
    return failed(error, true)
  }
}

/** An action that no menu shows. */
export function invokeOnlyAction({
  category = 'app',
  ...action
}: Pick<Action, 'id' | 'label' | 'description'> & Required<Pick<Action, 'invoke'>> & { category?: string }): Action {
  return {
    ...action,
    category,
    surfaces: ['invoke'],
    // Menus drop the action by its surfaces before they ask this.
    eligible: () => ({ status: 'absent' }),
    run() {
      throw new Error(`"${action.id}" runs only by id (invokeAction), never from a menu.`)
    },
  }
}
