/*
 * Listens to pointer, keyboard, focus and scroll events of a whole document and tells one
 * `TitleTip` when to open, stay or close. The times of the last touch and navigation key tell
 * which focus came from the keyboard, and `suppressed` keeps a pressed element from getting its
 * tip again at once.
 */
import { isImeKey, isTabKey } from '@quendal/kit/keys'
import { anchorOf } from './anchors'
import { TitleTip } from './title-tip'

/** A focus counts as the keyboard's so long after a navigation key, and as a finger's so long after a touch. */
const NAV_KEY_WINDOW_MS = 1000
const NAV_KEYS = ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'Home', 'End', 'PageUp', 'PageDown']
/**
 * Makes the time since then infinite, so that neither the touch nor the key window holds.
 */
const NEVER = Number.NEGATIVE_INFINITY

/** One set of listeners for all the titles of a document. Answers what takes them off. */
export function installTitleTooltips(page: Document): () => void {
  const tip = new TitleTip(page)
  const listening = new AbortController()
  const { signal } = listening
  // Capturing also catches scroll and focus events that do not bubble. The shared signal lets one
  // abort remove the lot.
  const on = <Type extends keyof DocumentEventMap>(type: Type, listener: (event: DocumentEventMap[Type]) => void) =>
    page.addEventListener(type, listener, { capture: true, passive: true, signal })

  /** Pressed, and not yet left by the pointer. */
  let suppressed: HTMLElement | undefined
  let touchAt = NEVER
  let navKeyAt = NEVER

  on('pointerover', (event) => {
    if (event.pointerType === 'touch') {
      touchAt = Date.now()
      return tip.close()
    }
    if (tip.contains(event.target)) return tip.cancelClose()
    if (tip.isInUse) return
    tip.notePointer(event)
    // Over the pressed element nothing is requested, yet a tip that is closing is not scheduled a
    // second time either.
    const anchor = anchorOf(event.target, page)
    if (anchor && anchor !== suppressed) tip.request(anchor, 'pointer')
    else if (!anchor && tip.anchor && !tip.isClosing) tip.scheduleClose()
  })

  on('pointermove', (event) => {
    if (event.pointerType === 'touch') return
    tip.notePointer(event)
    tip.followPointer(event.target)
  })

  on('pointerout', ({ target, relatedTarget: entered }) => {
    tip.pointerWentTo(entered)
    // Moving between children of the pressed element keeps it suppressed. Leaving the window gives
    // null, which no element contains, so that lifts it.
    if (suppressed?.contains(target as Node) && !suppressed.contains(entered as Node | null)) suppressed = undefined
    if (!tip.anchor || tip.anchorContains(entered) || tip.contains(entered)) return
    // A press that began in the tip may drag out of it, as when selecting text; `pointerup` then
    // takes care of the closing.
    if (!(tip.pressed && tip.contains(target))) tip.scheduleClose()
  })

  on('pointerdown', ({ pointerType, target }) => {
    if (pointerType === 'touch') touchAt = Date.now()
    if (tip.contains(target)) {
      tip.pressed = true
      return tip.cancelClose()
    }
    // A touch has no hover to suppress, so it clears the mark.
    suppressed = pointerType === 'touch' ? undefined : anchorOf(target, page)
    tip.close()
  })

  on('pointerup', () => {
    if (!tip.pressed) return
    tip.pressed = false
    if (!tip.isInUse) tip.scheduleClose()
  })

  on('keydown', (event) => {
    // Another key ends the window at once, so a focus moved by typing or Enter brings no tip.
    navKeyAt = isTabKey(event) || NAV_KEYS.includes(event.key) ? Date.now() : NEVER
    if (event.key === 'Escape' && !isImeKey(event)) tip.close()
  })

  on('focusin', ({ target }) => {
    // A focus 300ms after Tab counts, one after 1500ms does not, and a touch 400ms ago rules it
    // out even so.
    if (Date.now() - touchAt < NAV_KEY_WINDOW_MS || Date.now() - navKeyAt > NAV_KEY_WINDOW_MS) return
    const anchor = anchorOf(target, page)
    if (anchor && anchor !== suppressed && (target as Element).matches(':focus-visible')) tip.request(anchor, 'focus')
  })

  on('focusout', ({ relatedTarget }) => {
    // A press in the tip takes the focus from wherever it was.
    if (tip.anchor && !tip.pressed && !tip.anchorContains(relatedTarget)) tip.close()
  })

  on('scroll', ({ target }) => {
    // Scrolling moves the anchor away from its tip, but scrolling within the tip itself must leave
    // it open.
    if (tip.anchor && !tip.contains(target)) tip.close()
  })

  page.defaultView?.addEventListener('blur', () => tip.close(), { signal })

  // The listeners go first, so that no event reaches the tip after its removal.
  return () => {
    listening.abort()
    tip.remove()
  }
}
