import { isRecord } from '@quendal/kit/unknown-value'

/**
 * Makes the function that asks the desktop process for a page's state and draws the answer. Asks can overlap, since
 * each waits for the network; an answer older than the one drawn is dropped. A failed ask leaves the page as it is.
 */
export function stateReader<State>(ask: () => Promise<State | null>, draw: (state: State) => void) {
  let asked = 0
  let drawn = 0
  return async function readState(): Promise<void> {
    const number = ++asked
    const state = await ask().catch((error: unknown) => console.error('[shell] the state was not read', error))
    if (!isRecord(state) || number < drawn) return
    drawn = number
    draw(state)
  }
}
