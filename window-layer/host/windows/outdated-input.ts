// Whoever presses or types means the window that they see. A page can close its own, and so can a site that it frames: at the
// first half of a double press, whose second half would then press what lies behind, such as an order in another app.
import Gtk from 'gi://Gtk?version=3.0'
import { BLIND_MS, CALM_MS, SEEN_AFTER_MS } from '../../../shared/kit/presses/times'
import { now } from '../pages/presses'

type Input = 'press' | 'key'

/** When another window came under the pointer, and when one got the keyboard. */
const changedAt: Record<Input, number> = { press: Number.NEGATIVE_INFINITY, key: Number.NEGATIVE_INFINITY }

/** When a window last came that nobody here had asked for. */
let surprisedAt = Number.NEGATIVE_INFINITY

/** The presses and keys that follow each other so fast that nobody looks up in between. */
const series = { beganAt: Number.NEGATIVE_INFINITY, lastAt: Number.NEGATIVE_INFINITY }

/** To be asked about each. Whether it was meant for what was there before. */
export function isOutdated(input: Input): boolean {
  const at = now()
  const since = at - changedAt[input]
  if (at - series.lastAt >= CALM_MS && since >= SEEN_AFTER_MS) series.beganAt = at
  series.lastAt = at
  return series.beganAt <= changedAt[input] && (since < BLIND_MS || changedAt[input] === surprisedAt)
}

const isInFront = (window: Gtk.Widget) => window instanceof Gtk.Window && window.is_active

/** The window is getting smaller. It keeps the keyboard. */
export function noteUncovered(window: Gtk.Widget): void {
  if (isInFront(window)) changedAt.press = now()
}

/** A framed site has led the page around it on, and other buttons are where the person was pressing. */
export function notePageReplaced(view: Gtk.Widget): void {
  if (!isInFront(view.get_toplevel())) return
  changedAt.press = now()
  // They may be typing in the chat beside the page.
  if (view.has_focus) changedAt.key = now()
}

const closingThemselves = new WeakSet<Gtk.Widget>()

/** A page wants its window closed. Whoever closes one after the other by themselves may be as quick as they like. */
export const noteOwnClosing = (window: Gtk.Widget): void => void closingThemselves.add(window)

/** To be called when a window is about to go. From one that nobody uses, that takes no press. */
export function noteGoing(window: Gtk.Widget): void {
  if (closingThemselves.has(window) && isInFront(window)) changedAt.press = changedAt.key = now()
}

/** A window is about to come forward. Over another program it does so for a link, which a web site can follow at any moment. */
export function noteComingForward(): void {
  const isOverOthers = now() - series.lastAt >= CALM_MS && !Gtk.Window.list_toplevels().some(isInFront)
  if (isOverOthers) changedAt.press = changedAt.key = now()
}

/**
 * A link is about to bring a window over the one in which somebody is at work. It may be a stranger's, who would read the rest of
 * what is being typed, however long that is.
 */
export function noteComingUnasked(): void {
  if (!Gtk.Window.list_toplevels().some(isInFront)) return
  surprisedAt = now()
  changedAt.press = changedAt.key = surprisedAt
}
