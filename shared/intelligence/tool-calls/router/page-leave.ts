import { pageWindow } from '@quendal/kit/page-window'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { DelegatedCall } from '../delegated-call'
import { pageClosedResult, type ToolResult } from './outcomes'
import type { CallService } from './service'

/** Calls when the page goes for good, and not when it is kept for the way back. */
export function onPageLeave(leave: () => void): void {
  pageWindow()?.addEventListener('pagehide', (event) => {
    if (fieldOf(event, 'persisted') !== true) leave()
  })
}

/** A call whose answer has to reach the agent even if the page goes. */
export interface OwedAnswer {
  readonly service: CallService
  readonly call: DelegatedCall
  readonly instanceId: string | undefined
  readonly since: number
  /** Absent while the tool runs. */
  result?: ToolResult
}

/** Requests that outlive their page may carry 64 KB in all. Some room is left for what else the page still sends. */
const LEAVE_BYTES = 56 * 1024

const bytesOf = (result: ToolResult) => new TextEncoder().encode(JSON.stringify(result)).length + 200

/**
 * What the agent gets for each call when the page goes. An answer that no longer fits is told as not done, which is
 * better than none. The shortest come first, so that most fit.
 */
export function leaveResults(
  owed: readonly OwedAnswer[],
  now: number,
): readonly { readonly answer: OwedAnswer; readonly result: ToolResult }[] {
  const planned = owed.map((answer) => {
    const closed = pageClosedResult(answer.call, now - answer.since)
    const { result = closed } = answer
    return { answer, result, closed, extra: bytesOf(result) - bytesOf(closed) }
  })
  let room = LEAVE_BYTES - planned.reduce((sum, { closed }) => sum + bytesOf(closed), 0)
  return planned
    .toSorted((one, other) => one.extra - other.extra)
    .map(({ answer, result, closed, extra }) => {
      if (extra > room) return { answer, result: closed }
      room -= extra
      return { answer, result }
    })
}

/** By conversation and call. */
const owedAnswers = new Map<string, OwedAnswer>()
let isWatching = false

const keyOf = ({ conversationId, callId }: DelegatedCall) => JSON.stringify([conversationId, callId])

export const owedAnswerOf = (call: DelegatedCall): OwedAnswer | undefined => owedAnswers.get(keyOf(call))

export function rememberAnswer(owed: OwedAnswer): void {
  owedAnswers.set(keyOf(owed.call), owed)
  if (isWatching) return
  isWatching = true
  onPageLeave(() => {
    for (const { answer, result } of leaveResults([...owedAnswers.values()], Date.now())) {
      const { service, instanceId, call } = answer
      service.answer(result, instanceId, { keepalive: true }).catch((failure) => {
        console.error(`[delegated-calls] the page-leave answer for ${call.callId} was not delivered`, failure)
      })
    }
  })
}

export const forgetAnswer = (call: DelegatedCall): void => void owedAnswers.delete(keyOf(call))
