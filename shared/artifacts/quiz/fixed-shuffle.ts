import { blockStateHash } from '@quendal/rich-content/blocks/state/block-state-hash'

/** Numbers from 0 to below 1, always the same ones for the same text. */
function numbersOf(seed: string): () => number {
  let state = Number.parseInt(blockStateHash(seed), 36)
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return state / 2 ** 32
  }
}

/** The items in another order, which is the same on every device and after every reload. */
export function fixedShuffle<Item>(items: readonly Item[], seed: string): Item[] {
  const next = numbersOf(seed)
  const shuffled = [...items]
  for (let last = shuffled.length - 1; last > 0; last--) {
    const [moved] = shuffled.splice(Math.floor(next() * (last + 1)), 1, shuffled[last] as Item)
    shuffled[last] = moved as Item
  }
  return shuffled
}
