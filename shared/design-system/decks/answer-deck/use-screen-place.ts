// A deck that fills the screen: the rest of the page rests, and gets the keyboard back when it closes.
import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { useLayersOpenedAbove, useModalLayer } from '@quendal/design-system/layers'
import { type RefObject, useLayoutEffect, useState } from 'react'

/** Notices must be heard and pressed over anything. */
const STAYS_LIVE = 'script, style, [inert], [data-radix-aria-hidden-exclude]'

function restAround(root: Element): () => void {
  const rested: Element[] = []
  for (let element = root; element.parentElement && element !== document.body; element = element.parentElement) {
    for (const sibling of element.parentElement.children) {
      const holdsNotices = sibling.querySelector('[data-radix-aria-hidden-exclude]') !== null
      if (sibling === element || sibling.matches(STAYS_LIVE) || holdsNotices) continue
      sibling.setAttribute('inert', '')
      rested.push(sibling)
    }
  }
  return () => {
    for (const element of rested) element.removeAttribute('inert')
  }
}

/** Answers whether a layer has opened over the deck. */
export function useScreenPlace(isScreen: boolean, root: RefObject<HTMLElement | null>, isDrawn: boolean): boolean {
  const [focusedBefore] = useState(focusedElement)
  useModalLayer(isScreen)
  const isCovered = useLayersOpenedAbove(isScreen) > 0

  useLayoutEffect(() => {
    if (!isScreen || isCovered || !isDrawn || !root.current) return
    return restAround(root.current)
  }, [isScreen, isCovered, isDrawn, root])

  useLayoutEffect(() => {
    if (!isScreen || !isDrawn) return
    const element = root.current
    if (element && !element.contains(document.activeElement))
      focusInPlace(element.querySelector<HTMLElement>('.orvek-sd'))
    return () => {
      // When the list stands in the deck's place again.
      queueMicrotask(() => {
        const opener = element?.querySelector<HTMLElement>('[data-testid="proposal-rows-focus"]')
        if (opener?.isConnected) focusInPlace(opener)
        else if (focusedBefore?.isConnected && !focusedElement()) focusInPlace(focusedBefore)
      })
    }
  }, [isScreen, isDrawn, root, focusedBefore])
  return isCovered
}
