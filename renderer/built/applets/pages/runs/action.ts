import type { AppletChannel } from '@quendal/applets/contract'
import { getOrMake } from '@quendal/data/remember'
import { stableJson } from '@quendal/kit/stable-json'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import type { PageCallAnswer } from '../bridge/messages'
import { answer, refuse } from '../calls/refuse'
import type { PageCallContext } from '../page'
import { actionAnswer } from './action-words'
import { actionRefusal } from './strangers'

/** The presses of each applet that are still under way. */
const underWay = new WeakMap<AppletChannel, Map<string, Promise<PageCallAnswer>>>()

/** Runs a named action. It is the person's wish once they have used the page, and the page's own until then. */
export async function actionCall(
  context: PageCallContext,
  [name, input = null, options]: readonly unknown[],
): Promise<PageCallAnswer> {
  if (typeof name !== 'string' || !name) {
    return refuse('action_required', 'orvek.action needs the name of an action first.')
  }
  const { into } = isPlainRecord(options) ? options : {}
  if (into !== undefined && !isPlainRecord(into)) {
    const message = `orvek.action("${name}") was given an "into" that names no place to keep the result.`
    return refuse('into_target_invalid', message)
  }
  const { channel } = context.data
  const caller = context.visit.hasBeenUsed ? 'person' : 'page'

  async function run(actionName: string): Promise<PageCallAnswer> {
    const refusal = await actionRefusal(context, actionName, input)
    if (refusal) return refusal
    const result = await channel.surface.runAction(actionName, input, caller, into ? { into } : {})
    if (result.ok) return answer(actionAnswer(result.data, result.saved))
    const { code, message, retryable } = result.error
    const isFailure = retryable || code === 'run_failed'
    return { ok: false, error: { code, message, retryable, ...(!isFailure && { refused: true }) } }
  }
  const presses = underWay.get(channel) ?? new Map<string, Promise<PageCallAnswer>>()
  underWay.set(channel, presses)
  // Whoever presses twice wants it once.
  const press = stableJson([name, input, into ?? null, caller])
  return getOrMake(presses, press, () => run(name).finally(() => presses.delete(press)))
}
