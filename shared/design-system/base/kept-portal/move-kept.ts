import { focusedElement, focusInPlace } from '../focus/focus-moves'

/**
 * Gives the keyboard back without any listener hearing of it: a field that selects its text when it is entered would
 * lose the caret.
 */
function focusSilently(element: HTMLElement): void {
  const silence = (event: Event) => event.stopImmediatePropagation()
  for (const type of ['focus', 'focusin']) window.addEventListener(type, silence, true)
  focusInPlace(element)
  for (const type of ['focus', 'focusin']) window.removeEventListener(type, silence, true)
}

/** Answers what puts the keyboard and the caret, or the selected text, back where they are. */
function rememberCaret(root: Element): () => void {
  const focused = focusedElement()
  const selection = document.getSelection()
  const { anchorNode, anchorOffset = 0, focusNode, focusOffset = 0 } = selection ?? {}
  // A field keeps its own caret, and loses it to any other selection.
  const isInText = !focused?.matches('input, textarea') && root.contains(anchorNode ?? null)
  return () => {
    if (focused && root.contains(focused)) focusSilently(focused)
    if (isInText && anchorNode && focusNode) {
      selection?.setBaseAndExtent(anchorNode, anchorOffset, focusNode, focusOffset)
    }
  }
}

function rememberScrolling(root: Element): () => void {
  const scrolled = [...root.querySelectorAll('*')].flatMap((box) => {
    const { scrollLeft: left, scrollTop: top } = box
    return left || top ? [{ box, left, top }] : []
  })
  return () => {
    for (const { box, ...place } of scrolled) box.scrollTo({ ...place, behavior: 'instant' })
  }
}

/** Ends the motion of what only seems to have come: the engine plays every entrance again. */
function endEntrances(root: Element): void {
  for (const animation of root.getAnimations({ subtree: true })) {
    if (Number.isFinite(animation.effect?.getComputedTiming().endTime)) animation.finish()
  }
}

/**
 * Moves an element to the end of a container, with its content as it is: what was typed, the keyboard and the caret,
 * and every scroll position. This engine can move an element only by taking it off the page for a moment, and so:
 * iframes load anew, fields forget what could be undone, and a popover closes that was shown in the top layer.
 */
export function moveKept(element: HTMLElement, container: Element | DocumentFragment): void {
  if (element.parentNode === container) return
  const putBack = element.isConnected ? [rememberScrolling(element), rememberCaret(element)] : []
  // The engine would go on drawing in the old place what an element without a box holds. So it gets one to leave with.
  const { display } = element.style
  element.style.display = 'block'
  element.getBoundingClientRect()
  element.remove()
  element.style.display = display
  container.append(element)
  for (const restore of putBack) restore()
  if (putBack.length > 0) endEntrances(element)
}
