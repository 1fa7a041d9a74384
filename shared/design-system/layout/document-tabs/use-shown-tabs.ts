/*
 * Reads the drawn tabs from the DOM into React state, once after mounting and again whenever the
 * observers see a change of size, content or the listed attributes.
 */
import { type RefObject, useLayoutEffect, useState } from 'react'
import { TAB } from './strip-context'

/**
 * In document order, and empty for a null root.
 */
export const tabsIn = (root: Element | null): HTMLElement[] => [...(root?.querySelectorAll<HTMLElement>(TAB) ?? [])]

interface ShownTabs {
  readonly ids: readonly string[]
  readonly someJoined: boolean
  readonly overflows: boolean
}

const NONE: ShownTabs = { ids: [], someJoined: false, overflows: false }

/** What the strip reads of the tabs that the page has drawn in it. */
export function useShownTabs(tabList: RefObject<HTMLElement | null>, list: RefObject<HTMLElement | null>): ShownTabs {
  const [shown, setShown] = useState(NONE)
  useLayoutEffect(() => {
    const [all, scrolling] = [tabList.current, list.current]
    if (!all || !scrolling) return
    const read = () => {
      const tabs = tabsIn(all)
      const next: ShownTabs = {
        ids: tabs.map(({ dataset }) => dataset.value ?? ''),
        someJoined: tabs.some(({ dataset }) => dataset.joined),
        overflows: scrolling.scrollWidth > scrolling.clientWidth + 1,
      }
      // Compared by content, since each reading builds a new object; keeping the old one avoids a
      // render for every change that alters nothing here.
      setShown((now) => (JSON.stringify(now) === JSON.stringify(next) ? now : next))
    }
    read()
    const sizes = new ResizeObserver(read)
    sizes.observe(scrolling)
    const changes = new MutationObserver(read)
    const attributeFilter = ['data-joined', 'data-value']
    // Giving an attributeFilter turns on watching attributes. Text is watched because a longer
    // title can make the strip overflow without resizing its box.
    changes.observe(all, { subtree: true, childList: true, characterData: true, attributeFilter })
    return () => {
      sizes.disconnect()
      changes.disconnect()
    }
  }, [tabList, list])
  return shown
}
