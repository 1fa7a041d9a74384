/*
 * Orders go to the child process and answers come back, paired by an id because a quick order may
 * be answered before an earlier slow one.
 */
import type { ControlAnswer, ControlCall } from '../control/contract'
import type { PlatformOptions } from '../platform'

/** What `startPlatform` asks of the process it started. */
export type Order =
  | { readonly kind: 'open'; readonly options: PlatformOptions }
  | { readonly kind: 'network'; readonly on: boolean }
  | { readonly kind: 'control'; readonly call: ControlCall }

export interface OrderMessage {
  readonly id: number
  readonly order: Order
}

export interface AnswerMessage {
  readonly id: number
  readonly answer: ControlAnswer
}
