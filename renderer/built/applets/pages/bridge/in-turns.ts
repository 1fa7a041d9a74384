const MOST_IN_A_TURN = 50
const TURN_MS = 30

/**
 * Hands on what comes, in its order, but only so much at a time. A page that floods its port then waits for its own
 * answers, and the page around it goes on.
 */
export function inTurns<Item>(take: (item: Item) => void): { add(item: Item): void; stop(): void } {
  let waiting: Item[] = []
  let taken = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function nextTurn(): void {
    timer = undefined
    taken = 0
    for (const item of waiting.splice(0, MOST_IN_A_TURN)) begin(item)
  }
  function begin(item: Item): void {
    taken += 1
    timer ??= setTimeout(nextTurn, TURN_MS)
    take(item)
  }
  return {
    add(item) {
      if (waiting.length > 0 || taken >= MOST_IN_A_TURN) waiting.push(item)
      else begin(item)
    },
    stop() {
      clearTimeout(timer)
      waiting = []
    },
  }
}
