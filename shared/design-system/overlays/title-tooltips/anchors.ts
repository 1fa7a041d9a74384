/*
 * Decides which element a title tip belongs to, what it says and whether it is worth showing.
 * `anchorOf` leads from an event's target to the titled element, `tipTextOf` reads its text, and
 * `wantsTip` turns down a tip that repeats what can already be read.
 */
import { collapseWhitespace } from '@quendal/design-system/tip-placement'
import {
  NATIVE_TITLE_OPT_OUT_ATTR,
  TITLE_TOOLTIP_ATTR,
  TOOLTIP_TRIGGER_ATTR,
} from '@quendal/design-system/tooltip/attributes'

/** The titled element that an event's target belongs to. */
export function anchorOf(target: EventTarget | null, page: Document): HTMLElement | undefined {
  // The classes are taken from the page's own window, because a node of another frame is no
  // instance of this one's.
  const view = page.defaultView
  if (!view || !(target instanceof view.Node)) return undefined
  // Any element: the pointer on an icon button is on the icon's `svg`.
  const element = target instanceof view.Element ? target : target.parentElement
  const anchor = element?.closest(`[title], [${TITLE_TOOLTIP_ATTR}]`)
  if (!(anchor instanceof view.HTMLElement) || anchor.closest(`[${NATIVE_TITLE_OPT_OUT_ATTR}]`)) return undefined
  const styledTrigger = element?.closest(`[${TOOLTIP_TRIGGER_ATTR}]`) ?? null
  // A styled trigger inside the anchor has a tooltip of its own, so the outer title keeps still.
  // If there is none, `contains(null)` is false and the anchor stands.
  return styledTrigger !== anchor && anchor.contains(styledTrigger) ? undefined : anchor
}

/**
 * The title goes first; the attribute serves once the title has been taken away.
 */
export const tipTextOf = (anchor: Element): string =>
  collapseWhitespace(anchor.getAttribute('title') ?? anchor.getAttribute(TITLE_TOOLTIP_ATTR) ?? '')

/** What it has opened would lie under its tip. */
export const isOpenPopupTrigger = (anchor: HTMLElement): boolean =>
  anchor.matches('[aria-expanded="true"]:is([aria-haspopup], [aria-controls])')

/** Whether a tip would tell the person anything. */
export function wantsTip(anchor: HTMLElement): boolean {
  const text = tipTextOf(anchor)
  if (!text || !anchor.isConnected || isOpenPopupTrigger(anchor) || anchor.closest(`[${TOOLTIP_TRIGGER_ATTR}]`))
    return false

  const texts = anchor.ownerDocument.createTreeWalker(anchor, NodeFilter.SHOW_TEXT)
  // A single text node has to hold the whole text: "Save <b>all</b>" has two and so does not count
  // as "Save all".
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    const saysTheSame = collapseWhitespace(node.textContent ?? '').toLowerCase() === text.toLowerCase()
    if (saysTheSame && node.parentElement && showsInFull(node.parentElement, anchor)) return false
  }
  return true
}

function showsInFull(element: HTMLElement, anchor: HTMLElement): boolean {
  // An element without a box shows nothing, so its text cannot make the tip needless.
  const { width, height } = element.getBoundingClientRect()
  if (width === 0 || height === 0) return false
  // Goes up to and including the anchor, as any of these can hide or clip the text. One pixel is
  // allowed for rounding: at a client width of 100, a scroll width of 101 passes and 102 counts as
  // cut off.
  for (let at: HTMLElement | null = element; at && anchor.contains(at); at = at.parentElement) {
    const { display, visibility, opacity } = getComputedStyle(at)
    if (display === 'none' || visibility === 'hidden' || opacity === '0') return false
    if (at.clientWidth > 0 && at.scrollWidth > at.clientWidth + 1) return false
    if (at.clientHeight > 0 && at.scrollHeight > at.clientHeight + 1) return false
  }
  return true
}
