/*
 * Checks tap buttons when they mount, when the window is resized and when children are added or
 * removed around them. `guardMount` puts a box in a shared set and asks for its first check in the
 * next frame; the two listeners, set up once with that set, run `check` again after a pause of
 * 200ms. A placement warning is only sought when there is no violation.
 */
import { globalSlot } from '@quendal/kit/global-slot'
import { debounce } from './debounce'
import { TAP_GROUP } from './elements'
import { markAndTell, report, VIOLATION_MARK, WARNING_MARK } from './findings'
import { findTapPlacementWarning } from './placement'
import { isTapTargetGuardOn } from './slots'
import { findTapViolation } from './violation'

const RECHECK_MS = 200

function check(box: Element): void {
  if (!isTapTargetGuardOn() || !box.isConnected) return
  const violation = findTapViolation(box)
  if (violation) {
    report(box, violation)
    return
  }
  box.removeAttribute(VIOLATION_MARK)
  const warning = findTapPlacementWarning(box)
  if (warning) markAndTell(box, WARNING_MARK, warning, `w:${warning}@${box.getAttribute('aria-label') ?? ''}`)
  else box.removeAttribute(WARNING_MARK)
}

/** The boxes that are checked again when the window or their row changes. The first call starts the watching. */
const watched = () =>
  globalSlot('@quendal/tap-target:guard-watched', () => {
    const boxes = new Set<Element>()
    function recheck(concerns: (box: Element) => boolean) {
      for (const box of boxes) {
        // Deleting from a set during its own loop is sound, so boxes that left the page are
        // dropped here.
        if (!box.isConnected) boxes.delete(box)
        else if (concerns(box)) check(box)
      }
    }
    window.addEventListener(
      'resize',
      debounce(() => recheck(() => true), RECHECK_MS),
    )

    const changed = new Set<Node | null | undefined>()
    const recheckChanged = debounce(() => {
      // A group's siblings lie in the group's parent, so a change there concerns the buttons
      // inside as well.
      recheck((box) => changed.has(box.parentElement) || changed.has(box.closest(TAP_GROUP)?.parentElement))
      changed.clear()
    }, RECHECK_MS)
    // Only child lists are observed, so the marks that `check` sets as attributes don't start
    // another round.
    new MutationObserver((records) => {
      for (const { target } of records) changed.add(target)
      recheckChanged()
    }).observe(document.body, { childList: true, subtree: true })
    return boxes
  })

export function guardMount(box: Element | null, previous: Element | null, violation: string | undefined): void {
  if (previous && previous !== box) watched().delete(previous)
  if (!box) return
  // What the render found is reported at once, without adding the box to the set.
  if (violation) {
    report(box, violation)
    return
  }
  watched().add(box)
  // By then it may have been given a violation, whose mark a check would take off.
  requestAnimationFrame(() => watched().has(box) && check(box))
}
