import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { isImeKey } from '@quendal/kit/keys'
import type { KeyboardEvent } from 'react'
import { requestInfoEdit } from '../information/edit-request'
import { selectAll } from '../menus/graph-menu-sections'
import type { GraphDetails } from '../menus/menu'
import { isFrameLike } from './drawn'
import type { CanvasLive } from './live'

/** What has a use of its own for keys. */
const CONTROLS =
  'input, textarea, select, button, a, [contenteditable]:not([contenteditable="false"]), [role="textbox"], [role="button"]'

const BOX = '.react-flow__node'

interface KeysOf {
  readonly live: CanvasLive
  readonly details: GraphDetails | undefined
  /** Whether Backspace and Delete remove what is selected. */
  readonly removes: boolean
}

/**
 * After Escape, the library takes the keyboard away from a box with the next frame, and Tab would begin again at the top of
 * the page.
 */
function staysOn(box: HTMLElement): void {
  requestAnimationFrame(() => {
    if (document.activeElement === document.body) focusInPlace(box)
  })
}

/**
 * The keys of a canvas. They count only while it has the keyboard: the library would listen in the whole page, so that
 * Backspace on any button removed what is selected in every canvas.
 */
export function handleCanvasKey(event: KeyboardEvent<HTMLElement>, { live, details, removes }: KeysOf): void {
  const { flow } = live
  const target = event.target as HTMLElement
  // Menus that were opened here lie elsewhere in the page.
  const isOwn = event.currentTarget.contains(target) && !target.closest(CONTROLS)
  if (!flow || !isOwn || event.defaultPrevented || isImeKey(event)) return
  const hasModifier = event.ctrlKey || event.metaKey
  if (hasModifier && !event.altKey && !event.shiftKey && event.key.toLowerCase() === 'a') {
    event.preventDefault()
    selectAll(live)
  } else if (hasModifier || event.altKey) {
    return
  } else if (removes && (event.key === 'Backspace' || event.key === 'Delete')) {
    event.preventDefault()
    flow.deleteElements({
      nodes: flow.getNodes().filter(({ selected }) => selected),
      edges: flow.getEdges().filter(({ selected }) => selected),
    })
  } else if (event.key === 'Escape' && target.matches(BOX)) {
    staysOn(target)
  } else if (event.key === 'Enter' && target.matches(BOX)) {
    const node = flow.getNode(target.getAttribute('data-id') ?? '')
    const isWrittenIn = node !== undefined && isFrameLike(node)
    if (!node || !(isWrittenIn || details?.openDetails)) return
    event.preventDefault()
    // A held key repeats itself.
    if (event.repeat) return
    if (isWrittenIn) requestInfoEdit(event.currentTarget, node.id)
    else details?.openDetails?.(node)
  }
}
