import { isPlainRecord } from '@quendal/kit/unknown-value'
import { confirmAction } from '../../trust/gate'
import type { PageCallAnswer } from '../bridge/messages'
import { answer, refuse } from '../calls/refuse'
import type { PageCallContext } from '../page'
import { actionAnswer } from './action-words'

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
  const { data, visit } = context
  const caller = visit.hasBeenUsed ? 'person' : 'page'
  const result = await data.channel.surface.runAction(name, input, caller, {
    ...(into && { into }),
    confirm: (action, given) => confirmAction(context, action, given),
  })
  if (result.ok) return answer(actionAnswer(result.data, result.saved))
  const { code, message, retryable } = result.error
  const isFailure = retryable || code === 'run_failed'
  return { ok: false, error: { code, message, retryable, ...(!isFailure && { refused: true }) } }
}
