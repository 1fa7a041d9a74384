// Whoever presses or types means the window that they see. A page can close its own, and so can a site that it frames: at the
// first half of a double press, whose second half would then press what lies behind, such as an order in another app.
import Gtk from 'gi://Gtk?version=3.0'
import { CALM_MS, SEEN_AFTER_MS } from '../../../shared/kit/presses/times'
import { now } from '../pages/presses'

/** When something else came under the pointer and to the keyboard. */
let changedAt = Number.NEGATIVE_INFINITY

/** The presses and keys that follow each other so fast that nobody looks up in between. */
const series = { beganAt: Number.NEGATIVE_INFINITY, lastAt: Number.NEGATIVE_INFINITY }

/** To be asked about each press and key. Whether it was meant for what was there before. */
export function isOutdated(): boolean {
  const at = now()
  const isNew = at - series.lastAt >= CALM_MS && at - changedAt >= SEEN_AFTER_MS
  if (isNew) series.beganAt = at
  series.lastAt = at
  return series.beganAt <= changedAt
}

/** The window no longer covers what lies behind it. From one that nobody uses, that takes no press. */
export function noteUncovered(window: Gtk.Widget): void {
  if (window instanceof Gtk.Window && window.is_active) changedAt = now()
}

/** A window is about to come forward. Over another program it does so for a link, which a web site can follow at any moment. */
export function noteComingForward(): void {
  const isOverOthers = !Gtk.Window.list_toplevels().some((window) => window instanceof Gtk.Window && window.is_active)
  if (isOverOthers) changedAt = now()
}

const closingThemselves = new WeakSet<Gtk.Widget>()

/** A page wants its window closed. Whoever closes one after the other by themselves may be as quick as they like. */
export const noteOwnClosing = (window: Gtk.Widget): void => void closingThemselves.add(window)

export const closesItself = (window: Gtk.Widget): boolean => closingThemselves.has(window)
