import type { RunEvent, RunStore } from '../run'
import type { TurnStore } from '../turn'
import type { EngineCore } from './core'
import type { RunRecord } from './run-record'
import type { SendOutcome, SendRequest } from './send-request'

/** One send on its way, over all its attempts. */
export interface Sending {
  readonly core: EngineCore
  readonly request: SendRequest
  readonly run: RunStore
  readonly message: TurnStore
  readonly record: RunRecord
  readonly conversationId: string
  /** Aborted as soon as the person stops the run. */
  readonly stop: AbortSignal
  /** When the person pressed "Send", by the engine's clock. */
  readonly pressedAt: number
  /** Until then it waits for another answer of the same conversation. */
  readonly inFlightDeadline: number
  /** The ids of attempts that left and got no answer. The service may still take them. */
  readonly unanswered: string[]
  resends: number
  resendsLeft: number
  /** The service has the message. */
  isTaken: boolean
  /** Brings back the values that the screen gave for this send alone. */
  giveBack: (() => void) | undefined
}

/** Says what has become of the run, unless another send has begun on its store. */
export function emitOf({ core, run, message, record }: Sending, event: RunEvent): void {
  if (core.isCurrent(run, record)) core.emit(run, message, event)
}

export class StoppedBeforeSend extends Error {
  override readonly name = 'StoppedBeforeSend'

  constructor() {
    super('Stopped before it was sent.')
  }
}

export function stoppedBeforeSending(sending: Sending): SendOutcome {
  emitOf(sending, { type: 'error', kind: 'task_cancelled', message: 'Stopped before it was sent.' })
  return { conversationId: sending.conversationId, withdrawn: true }
}

/** The work's result, unless the person stops the run first. */
export function untilStopped<Result>(stop: AbortSignal, work: Result | Promise<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    const abort = () => reject(new StoppedBeforeSend())
    if (stop.aborted) return abort()
    stop.addEventListener('abort', abort, { once: true })
    Promise.resolve(work)
      .finally(() => stop.removeEventListener('abort', abort))
      .then(resolve, reject)
  })
}

/** A listener that throws must not keep a message from being sent. */
export function tellListener(which: string, work: () => void): void {
  try {
    work()
  } catch (failure) {
    console.error(`agent-chat send: ${which} listener threw`, failure)
  }
}
