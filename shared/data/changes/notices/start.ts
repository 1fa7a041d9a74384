/*
 * Loads the change listener, shares its promise through the notice state and follows its re-reads,
 * so that this page's own work clears marks and makes its tool calls known. The promise is stored
 * before it settles, so callers during the load share it. A failed load empties the slot, and the
 * next call tries again.
 */
import { type ListenerDoor, noticeState } from './state'
import { learnCallOf } from './whose-change'

function follow(door: ListenerDoor): () => void {
  return door.subscribeReReads((receipt, source) => {
    if (source === 'elsewhere') return
    door.clearChangeMark(receipt.record_id)
    learnCallOf(receipt).catch((failure) =>
      console.error(
        "data: a tool call of this page could not be noted, so its changes count as somebody else's",
        failure,
      ),
    )
  })
}

/** Starts the notices, once in a page, and returns the listener. A given one replaces the page's own. */
export function startChangeNotices(given?: ListenerDoor): Promise<ListenerDoor> {
  const state = noticeState()
  if (state.door && !given) return state.door
  state.stop?.()
  state.stop = undefined
  const door: Promise<ListenerDoor> = given ? Promise.resolve(given) : import('../listener')
  state.door = door
  door.then(
    (listener) => {
      // Another listener may have been given during the load; following this one too would leave
      // two subscriptions.
      if (state.door === door) state.stop ??= follow(listener)
    },
    (failure) => {
      if (state.door !== door) return
      state.door = undefined
      console.error(
        "data: the page's change listener did not load, so changes made elsewhere will not mark or re-read this page",
        failure,
      )
    },
  )
  return door
}
