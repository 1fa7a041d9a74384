import { type ContrastCheck, checkPageContrast } from './check-page-contrast'

const QUIET_MS = 300

const elementsUnder = (root: Element): Element[] => [root, ...root.querySelectorAll('*')]

/** Keeps an applet's texts readable: all now and with each new theme, else what has changed. */
export function keepReadable(root: Element, check: Pick<ContrastCheck, 'where' | 'report'>): () => void {
  const gone = new AbortController()
  const changed = new Set<Element>()
  let timer: ReturnType<typeof setTimeout> | undefined
  /** One check at a time: each takes back what the last one did. */
  let isChecking = false

  const watch = new MutationObserver(noteChanges)
  function noteChanges(changes: readonly MutationRecord[]): void {
    for (const { target } of changes) {
      const element = target instanceof Element ? target : target.parentElement
      if (element) changed.add(element)
    }
    if (changed.size > 0) checkSoon()
  }
  function checkSoon(): void {
    clearTimeout(timer)
    timer = setTimeout(checkNow, QUIET_MS)
  }
  async function checkNow(): Promise<void> {
    if (isChecking) return checkSoon()
    isChecking = true
    const elements = new Set([...changed].filter((element) => element.isConnected).flatMap(elementsUnder))
    changed.clear()
    try {
      await checkPageContrast([...elements], { ...check, signal: gone.signal, onSlice: () => void watch.takeRecords() })
    } catch (failure) {
      console.error('[applets] the contrast of an applet could not be checked', failure)
    }
    isChecking = false
  }
  const themes = new MutationObserver(() => {
    changed.add(root)
    checkSoon()
  })

  watch.observe(root, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['class', 'style'],
  })
  themes.observe(document.documentElement, { attributeFilter: ['class', 'data-theme', 'style'] })
  changed.add(root)
  void checkNow()
  return () => {
    gone.abort()
    clearTimeout(timer)
    watch.disconnect()
    themes.disconnect()
  }
}
