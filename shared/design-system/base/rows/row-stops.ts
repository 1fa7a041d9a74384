// The keyboard of the rows: Tab reaches one of them, with all that it holds, and the arrows walk to the others. What a
// row holds may come from the page around, so the tab order is set on the elements themselves.

import { tabStopsIn } from '@quendal/design-system/focusable'
import { isImeKey } from '@quendal/kit/keys'

/** Holds the tab index that an element had, on those that were taken out of the tab order. */
const FORMER_ATTR = 'data-row-tab-index'

function leaveTabOrder(row: HTMLElement): void {
  const stops = tabStopsIn(row)
  if (row.tabIndex >= 0) stops.push(row)
  for (const stop of stops) {
    stop.setAttribute(FORMER_ATTR, stop.getAttribute('tabindex') ?? '')
    stop.tabIndex = -1
  }
}

function joinTabOrder(row: HTMLElement): void {
  for (const stop of [row, ...row.querySelectorAll<HTMLElement>(`[${FORMER_ATTR}]`)]) {
    const former = stop.getAttribute(FORMER_ATTR)
    if (former === null) continue
    if (former) stop.setAttribute('tabindex', former)
    else stop.removeAttribute('tabindex')
    stop.removeAttribute(FORMER_ATTR)
  }
}

/** Something in the row can have the keyboard, now or once it joins the tab order. */
const isReachable = (row: HTMLElement) =>
  row.tabIndex >= 0 || row.matches(`[${FORMER_ATTR}], :has([${FORMER_ATTR}])`) || tabStopsIn(row).length > 0

function rowBeside(row: Element, key: string): Element | null | undefined {
  const rows = row.parentElement?.children
  if (key === 'ArrowDown') return row.nextElementSibling
  if (key === 'ArrowUp') return row.previousElementSibling
  if (key === 'Home') return rows?.[0]
  return key === 'End' ? rows?.[rows.length - 1] : undefined
}

/** The ref of the element whose children are the rows. */
export function keepOneTabStop(list: HTMLElement | null): (() => void) | undefined {
  if (!list) return
  let entered: HTMLElement | undefined
  let stop: HTMLElement | undefined

  const rowOf = (node: Node | null) => {
    let inner = node
    while (inner && inner.parentNode !== list) inner = inner.parentNode
    return inner instanceof HTMLElement ? inner : undefined
  }

  const settle = (changed: Iterable<HTMLElement>) => {
    const isThere = entered && list.contains(entered)
    const next = isThere ? entered : ([...list.children] as HTMLElement[]).find(isReachable)
    for (const row of new Set([...changed, ...(stop ? [stop] : [])])) if (row !== next) leaveTabOrder(row)
    if (next) joinTabOrder(next)
    stop = next
    // These were its own changes.
    changes.takeRecords()
  }

  const changes = new MutationObserver((records) => {
    const nodes = records.flatMap(({ target, addedNodes }) => (target === list ? [...addedNodes] : [target]))
    settle(nodes.flatMap((node) => rowOf(node) ?? []))
  })
  const enter = ({ target }: FocusEvent) => {
    entered = rowOf(target as Node)
    if (entered !== stop) settle([])
  }
  const walk = (event: KeyboardEvent) => {
    const { target, key } = event
    if (!(target instanceof Element) || target.parentElement !== list || isImeKey(event)) return
    const next = rowBeside(target, key)
    if (next === undefined) return
    event.preventDefault()
    if (next instanceof HTMLElement) next.focus()
  }

  settle([...list.children].flatMap((row) => rowOf(row) ?? []))
  changes.observe(list, { subtree: true, childList: true, attributeFilter: ['disabled', 'tabindex', 'href'] })
  list.addEventListener('focusin', enter)
  list.addEventListener('keydown', walk)
  return () => {
    changes.disconnect()
    list.removeEventListener('focusin', enter)
    list.removeEventListener('keydown', walk)
  }
}
