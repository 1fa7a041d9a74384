import type { LayoutResult } from '../../graph-canvas/arrangement/run-layout'

const MOST_LAYOUTS = 12

/** By all that they were made from. The last used stand last. */
const layouts = new Map<string, LayoutResult>()

/** The layout that was made from the same before, so that a diagram that opens again stands at once; else a new one. */
export async function knownLayout(madeFrom: unknown, run: () => Promise<LayoutResult>): Promise<LayoutResult> {
  const key = JSON.stringify(madeFrom)
  const layout = layouts.get(key) ?? (await run())
  layouts.delete(key)
  layouts.set(key, layout)
  for (const oldest of layouts.keys()) {
    if (layouts.size <= MOST_LAYOUTS) break
    layouts.delete(oldest)
  }
  return layout
}
