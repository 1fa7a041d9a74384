import { loadIcons, openIconGate } from '@quendal/icons/by-name'
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { useEffect, useState } from 'react'

/** With fewer boxes, it doesn't matter that each gets its icon only after it has been drawn. */
const MANY_BOXES = 100

/**
 * Whether the icons of a large diagram are there. It would else be drawn twice, first without them, and that holds the page
 * for seconds.
 */
export function useLoadedIcons({ nodes }: Pick<DiagramSpec, 'nodes'>): boolean {
  const [isReady, setReady] = useState(nodes.length < MANY_BOXES)
  useEffect(() => {
    if (isReady) return
    let isWanted = true
    const names = new Set(nodes.flatMap(({ icon }) => (typeof icon === 'string' ? [icon] : [])))
    // Everything waits for them, so they don't wait for an idle page.
    openIconGate()
    void loadIcons([...names]).then(() => isWanted && setReady(true))
    return () => {
      isWanted = false
    }
  }, [isReady, nodes])
  return isReady
}
