// After a re-read, the page still has to draw what came. These functions wait for that, each with a time limit.
import { counts, findRecordElements, ID_ATTRIBUTES, mainElement } from './elements'

export const APPEAR_WAIT_MS = 3000
export const REDRAW_WAIT_MS = 2000
const QUIET_MS = 150
const CHANGED_MAX = 4

const CONTENT = { childList: true, characterData: true, subtree: true }

type Watched = readonly (readonly [Node, MutationObserverInit])[]

function watch(watched: Watched, limitMs: number, changed: (changes: MutationRecord[], finish: () => void) => void) {
  return new Promise<void>((resolve) => {
    const observer = new MutationObserver((changes) => changed(changes, finish))
    const timer = setTimeout(finish, limitMs)
    function finish() {
      observer.disconnect()
      clearTimeout(timer)
      resolve()
    }
    for (const [node, what] of watched) observer.observe(node, what)
  })
}

export const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve))

/** Waits until one of the record's elements has left the page or changed its text. Returns the elements found then. */
export async function afterRedraw(recordId: string, limitMs = REDRAW_WAIT_MS): Promise<Element[]> {
  const before = findRecordElements(recordId).map((element) => ({ element, text: element.textContent }))
  const watched = before.flatMap(({ element }): Watched => {
    const { parentNode } = element
    return parentNode
      ? [
          [parentNode, { childList: true }],
          [element, CONTENT],
        ]
      : []
  })
  await watch(watched, limitMs, (_changes, finish) => {
    if (before.some(({ element, text }) => !element.isConnected || element.textContent !== text)) finish()
  })
  return findRecordElements(recordId)
}

/** The record's elements as soon as there are any; none when the time is up. */
export async function whenShown(recordId: string): Promise<Element[]> {
  const isShown = () => findRecordElements(recordId).length > 0
  if (!isShown()) {
    const what = { childList: true, subtree: true, attributeFilter: [...ID_ATTRIBUTES, 'href'] }
    await watch([[document.body, what]], APPEAR_WAIT_MS, (_changes, finish) => isShown() && finish())
  }
  return findRecordElements(recordId)
}

/** The innermost elements of the main area that change next. On a record's own page they are what was written. */
export async function nextChangesOfMainArea(): Promise<Element[]> {
  const main = mainElement()
  if (!main) return []
  const touched = new Set<Element | null>()
  let quiet: ReturnType<typeof setTimeout> | undefined
  await watch([[main, CONTENT]], REDRAW_WAIT_MS, (changes, finish) => {
    for (const { target } of changes) touched.add(target instanceof Element ? target : target.parentElement)
    clearTimeout(quiet)
    quiet = setTimeout(finish, QUIET_MS)
  })
  clearTimeout(quiet)
  const shown = [...touched].flatMap((element) =>
    element?.isConnected && element !== main && counts(element) ? element : [],
  )
  return shown
    .filter((element) => !shown.some((other) => other !== element && element.contains(other)))
    .slice(0, CHANGED_MAX)
}
