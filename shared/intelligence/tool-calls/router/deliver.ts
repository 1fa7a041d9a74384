/*
 * Sends one tool answer in a loop that ends when the service accepts it, says that another page's
 * answer stands, or no longer knows the call. Each way out tells the route context whether to
 * continue the turn, leave that to the owner, or just close the call. Until then the answer stays
 * registered for the page leaving.
 */
import { OrvekApiError } from '@quendal/backend/wire'
import { formatDuration } from '@quendal/kit/format-time'
import { nap } from '@quendal/kit/nap'
import type { ToolOutcome } from '../delegated-call'
import { wasUnanswered } from '../unanswered'
import { answeredElsewhere, callLost, toolResultOf } from './outcomes'
import { forgetAnswer, owedAnswerOf } from './page-leave'
import type { Routed } from './waits'

/** Sends the answer until the service has taken it, or no longer knows the call. */
export async function deliver(
  { call, service, context, timing }: Routed,
  outcome: ToolOutcome,
  elapsedMs: number,
  instanceId: string | undefined,
): Promise<void> {
  const { callId, toolName } = call
  const { retryDelaysMs, outboxMs } = timing
  const result = toolResultOf(call, outcome, elapsedMs)
  const owed = owedAnswerOf(call)
  // From here a closing page sends this result; without it the agent would be told that the tool
  // never finished.
  if (owed) owed.result = result
  let mayHaveArrived = false
  for (let attempt = 0; ; attempt++) {
    try {
      const answer = await service.answer(result, instanceId)
      // Forgotten before anything else, so that a page closing now doesn't send the answer a
      // second time.
      forgetAnswer(call)
      if (answer.claimedElsewhere.includes(callId)) {
        const which = `${toolName} (${callId})`
        const stands = 'its answer stands and this one was not taken'
        console.error(`intelligence tools: ${which} was claimed by another page; ${stands}`)
        context.draw(call, answeredElsewhere(toolName))
        return context.ownerContinued(call.requestId)
      }
      // No continuation is asked for while the answer is held or the service needs none.
      if (answer.held || !answer.continuationNeeded) return context.done(callId)
      return context.continueTurn(answer.requestId ?? call.requestId)
    } catch (failure) {
      // A failure without a service status counts as 0 and is retried like a 5xx.
      const status = failure instanceof OrvekApiError ? failure.status : 0
      if (status === 404) {
        forgetAnswer(call)
        // It was taken before, and only the response was lost. The service knows whether the turn can go on.
        if (mayHaveArrived) return context.continueTurn(call.requestId)
        const what = `the server no longer knows call ${callId} (${toolName})`
        console.error(`intelligence tools: ${what}; its answer is dropped`)
        context.draw(call, callLost(toolName))
        return context.done(callId)
      }
      // Stays true once set, because a later 404 may then mean that the earlier attempt was taken.
      mayHaveArrived ||= wasUnanswered(failure)
      const isRetryable = status === 0 || status >= 500
      // With three delays, attempts 0 to 2 wait for their own delay and attempt 3 logs this once.
      // A refusal such as 400 logs on each attempt.
      if (!isRetryable || attempt === retryDelaysMs.length) {
        const what = `the answer to ${toolName} (${callId}) was not delivered yet`
        const every = formatDuration(outboxMs, { style: 'compact' })
        console.error(`intelligence tools: ${what}; re-sending every ${every}`, failure)
      }
      // Past the end of the delays, or after a refusal, the wait is outboxMs. The loop never gives
      // up by itself.
      await nap((isRetryable ? retryDelaysMs[attempt] : undefined) ?? outboxMs)
    }
  }
}
