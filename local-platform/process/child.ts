// The process behind `startPlatform`.
import { answerOf, callControl } from '../control/service'
import { type OpenPlatform, openPlatform } from '../platform'
import { endWithParent } from './ending'
import type { AnswerMessage, Order, OrderMessage } from './messages'

let platform: OpenPlatform | undefined

/**
 * Answers nothing itself: a thrown error goes to `answerOf`, which wraps each call.
 */
async function obey(order: Order): Promise<unknown> {
  if (order.kind === 'open') {
    const former = platform
    // Cleared before the first await, so that an order arriving while the former platform closes,
    // or after an opening that failed, gets the error below and not a platform that is already
    // closed.
    platform = undefined
    await former?.close()
    platform = await openPlatform(order.options)
    return platform.port
  }
  if (!platform) throw new Error('The platform is not open yet.')
  if (order.kind === 'control') return callControl(platform.control, order.call)
  return order.on ? platform.goOnline() : platform.goOffline()
}

endWithParent(async () => platform?.close())
process.on('message', async ({ id, order }: OrderMessage) => {
  const message: AnswerMessage = { id, answer: await answerOf(() => obey(order)) }
  // The parent may have gone while the order ran, and sending on a closed channel would fail.
  if (process.connected) process.send?.(message)
})
