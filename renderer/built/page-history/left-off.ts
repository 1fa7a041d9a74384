// What a person finds again when she comes back to a step of the page's history.
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { fieldOf, isFiniteNumber, isRecord, textFieldOf } from '@quendal/kit/unknown-value'

const STORAGE_KEY = 'company-app.page-steps'
const MOST_KEPT = 50

interface LeftOff {
  readonly scroll: number
  /** The `href` of the link that had the keyboard. `nth` counts among the links with the same one. */
  readonly link: string | null
  readonly nth: number
}

const linksTo = (written: string) =>
  [...document.querySelectorAll('a[href]')].filter((link) => link.getAttribute('href') === written)

function focusedLink(): Pick<LeftOff, 'link' | 'nth'> {
  const link = document.activeElement?.closest('a[href]')
  const written = link?.getAttribute('href') ?? null
  return { link: written, nth: link && written !== null ? linksTo(written).indexOf(link) : 0 }
}

/** In the page's storage, since a reload ends the page but not its history. */
export function keepLeftOff(step: string, scroll: number): void {
  const storage = pageStorage('sessionStorage')
  const stored = storedJson(storage, STORAGE_KEY)
  const others = Object.entries(isRecord(stored) ? stored : {}).filter(([other]) => other !== step)
  const left: LeftOff = { scroll, ...focusedLink() }
  try {
    storage?.setItem(STORAGE_KEY, JSON.stringify(Object.fromEntries([...others, [step, left]].slice(-MOST_KEPT))))
  } catch (failure) {
    console.warn('company-app: where the page was left could not be kept', failure)
  }
}

let growing: AbortController | undefined

/** Scrolls there as soon as the page is long enough, unless the person does something else first. */
function scrollDownTo(top: number): void {
  growing?.abort()
  const isThere = () => {
    window.scrollTo(0, top)
    return window.scrollY >= Math.floor(top)
  }
  if (isThere()) return
  const waiting = new AbortController()
  const { signal } = waiting
  growing = waiting
  const observer = new ResizeObserver(() => isThere() && waiting.abort())
  observer.observe(document.body)
  signal.addEventListener('abort', () => observer.disconnect())
  for (const input of ['wheel', 'keydown', 'pointerdown']) {
    window.addEventListener(input, () => waiting.abort(), { signal, passive: true })
  }
}

/**
 * Brings back scroll position and keyboard, which goes to `otherwise` if it was in no link that is still there. False
 * when the person has never left that step.
 */
export function restoreLeftOff(step: string, otherwise?: HTMLElement | null): boolean {
  growing?.abort()
  const left = fieldOf(storedJson(pageStorage('sessionStorage'), STORAGE_KEY), step)
  const scroll = fieldOf(left, 'scroll')
  if (!isFiniteNumber(scroll)) return false
  const link = linksTo(textFieldOf(left, 'link'))[Number(fieldOf(left, 'nth'))]
  const holder = link instanceof HTMLElement ? link : otherwise
  holder?.focus({ preventScroll: true })
  scrollDownTo(scroll)
  return true
}
