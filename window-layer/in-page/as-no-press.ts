const waiting: (() => void)[] = []
const channel = new MessageChannel()
channel.port1.onmessage = () => waiting.shift()?.()

/**
 * The engine takes all that the host runs here for a press of the person, with whatever the page does in answer to it: a
 * page that nobody uses could put its own words in the place of what was copied. A message that arrives later is no press.
 */
export function asNoPress(act: () => void): void {
  waiting.push(act)
  channel.port2.postMessage(null)
}
