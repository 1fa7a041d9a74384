// What a person finds again when they come back to a step of the page's history.
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { fieldOf, isFiniteNumber, isRecord, textFieldOf } from '@quendal/kit/unknown-value'

const STORAGE_KEY = 'company-app.page-steps'
const MOST_KEPT = 50

interface LeftOff {
  readonly scroll: number
  /** The `href` of the link that had the keyboard. `nth` counts among the links with the same one. */
  readonly link: string | null
  readonly nth: number
  /** The key of the table's row that had it. */
  readonly row: string | null
}

const linksTo = (written: string) =>
  [...document.querySelectorAll('a[href]')].filter((link) => link.getAttribute('href') === written)

function keyboardPlace(): Omit<LeftOff, 'scroll'> {
  const link = document.activeElement?.closest('a[href]')
  const written = link?.getAttribute('href') ?? null
  const row = document.activeElement?.closest<HTMLElement>('[data-orvek-row-key]')?.dataset.orvekRowKey ?? null
  return { link: written, nth: link && written !== null ? linksTo(written).indexOf(link) : 0, row }
}

export const keepLeftOff = (step: string, scroll: number): void => keep(step, { scroll, ...keyboardPlace() })

/** A new step begins where an older one was scrolled to. The keyboard stays with what led there, such as a tab. */
export function keepScrollOf(older: string, step: string): void {
  const scroll = fieldOf(fieldOf(storedJson(pageStorage('sessionStorage'), STORAGE_KEY), older), 'scroll')
  if (isFiniteNumber(scroll)) keep(step, { scroll, link: null, nth: 0, row: null })
}

/** The row, or on a phone the card that shows it. */
function rowOf(key: string): HTMLElement | null {
  const row = document.querySelector<HTMLElement>(`[data-orvek-row-key="${CSS.escape(key)}"]`)
  return row?.hasAttribute('tabindex') ? row : (row?.querySelector<HTMLElement>('a[href], button, [tabindex]') ?? null)
}

/** In the page's storage, since a reload ends the page but not its history. */
function keep(step: string, left: LeftOff): void {
  const storage = pageStorage('sessionStorage')
  const stored = storedJson(storage, STORAGE_KEY)
  const others = Object.entries(isRecord(stored) ? stored : {}).filter(([other]) => other !== step)
  try {
    storage?.setItem(STORAGE_KEY, JSON.stringify(Object.fromEntries([...others, [step, left]].slice(-MOST_KEPT))))
  } catch (failure) {
    console.warn('company-app: where the page was left could not be kept', failure)
  }
}

let growing: AbortController | undefined

/** Tries until the page has come so far, unless the person does something else first. */
function onceDrawn(isDone: () => boolean): void {
  if (isDone()) return
  const waiting = new AbortController()
  const { signal } = waiting
  growing = waiting
  const tryAgain = () => isDone() && waiting.abort()
  const sizes = new ResizeObserver(tryAgain)
  const contents = new MutationObserver(tryAgain)
  sizes.observe(document.body)
  contents.observe(document.body, { childList: true, subtree: true })
  signal.addEventListener('abort', () => {
    sizes.disconnect()
    contents.disconnect()
  })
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
  // Tables read their rows first.
  let row = link ? '' : textFieldOf(left, 'row')
  let isScrolled = false
  onceDrawn(() => {
    if (!isScrolled) {
      window.scrollTo(0, scroll)
      isScrolled = window.scrollY >= Math.floor(scroll)
    }
    const element = row && rowOf(row)
    if (element) {
      element.focus({ preventScroll: true })
      row = ''
    }
    return isScrolled && row === ''
  })
  return true
}
