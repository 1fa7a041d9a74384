import { globalSlot } from '@quendal/kit/global-slot'
import { debounce } from './debounce'
import { TAP_BOX } from './elements'
import { markAndTell, PILL_MARK } from './findings'
import { findPillInsetWarning } from './pill-inset'
import { isTapTargetGuardOn } from './slots'

const CANDIDATE = `:is(button, a[href], [role='button'], .rounded-full, .orvek-tap-pill-inline, .orvek-tap-pill-mobile-icon-only):not(${TAP_BOX})`
const SCAN_PAUSE_MS = 600
const KEY_TEXT_LENGTH = 40

function scan(): void {
  if (!isTapTargetGuardOn()) return
  for (const pill of document.querySelectorAll(CANDIDATE)) {
    const finding = findPillInsetWarning(pill)
    if (!finding) pill.removeAttribute(PILL_MARK)
    else if (finding !== pill.getAttribute(PILL_MARK)) {
      markAndTell(pill, PILL_MARK, finding, `p:${finding}@${pill.textContent.trim().slice(0, KEY_TEXT_LENGTH)}`)
    }
  }
}

/** Looks, now and after every change of the page, for pill-shaped buttons whose ink is off their centre. */
export function startPillInsetScan(): void {
  if (!document.body) {
    document.addEventListener('DOMContentLoaded', startPillInsetScan, { once: true })
    return
  }
  globalSlot('@quendal/tap-target:guard-pill-scan', () => {
    // It does not hear its own mark, or each scan would ask for the next.
    const observer = new MutationObserver(debounce(scan, SCAN_PAUSE_MS))
    observer.observe(document.body, {
      childList: true,
      characterData: true,
      subtree: true,
      attributeFilter: ['class', 'style'],
    })
    return observer
  })
  scan()
}
