// Whoever presses or types means the window that they see. A page can close its own, and so can a site that it frames: at the
// first half of a double press, whose second half would then press what lies behind, such as an order in another app.
import Gdk from 'gi://Gdk?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'
import { BLIND_MS, CALM_MS, SEEN_AFTER_MS } from '../../../shared/kit/presses/times'
import { now } from '../pages/presses'

type Input = 'press' | 'key'

/** When another window came under the pointer, and when one got the keyboard. */
const changedAt: Record<Input, number> = { press: Number.NEGATIVE_INFINITY, key: Number.NEGATIVE_INFINITY }

/** When a window came over somebody's work, or a page in the place of theirs. What they see beside it is as it was. */
const cameAt = new WeakMap<Gtk.Widget, number>()

/** The windows among them that nobody has used yet. */
const unseen = new WeakSet<Gtk.Widget>()

/** The presses and keys that follow each other so fast that nobody looks up in between. */
const series = { beganAt: Number.NEGATIVE_INFINITY, lastAt: Number.NEGATIVE_INFINITY }

let latestChangeAt = Number.NEGATIVE_INFINITY

const LONGEST_LATE_MS = 10_000

/** When it was made, which a busy window process hears late. The display of another computer has a clock of its own. */
function madeAt(event: Gdk.Event): number {
  const heardAt = now()
  // The display's clock begins anew after 49 days.
  const lateBy = (heardAt - event.get_time()) | 0
  return lateBy > 0 && lateBy < LONGEST_LATE_MS ? heardAt - lateBy : heardAt
}

/** To be asked about each press that comes to the view. Whether it was meant for what was there before, as all of a held key is. */
export function isOutdated(event: Gdk.Event, view: Gtk.Widget, isHeld = false): boolean {
  const input: Input = event.get_event_type() === Gdk.EventType.KEY_PRESS ? 'key' : 'press'
  const at = madeAt(event)
  const window = view.get_toplevel()
  const here = [view, window].map((place) => cameAt.get(place) ?? Number.NEGATIVE_INFINITY)
  const changed = Math.max(changedAt[input], ...here)
  if (!isHeld && at - series.lastAt >= CALM_MS && at - latestChangeAt >= SEEN_AFTER_MS) series.beganAt = at
  series.lastAt = at
  const isBlind = series.beganAt <= changed && (isHeld || at - changed < BLIND_MS)
  // Whoever writes may look at their hands for long. Whoever presses something in a window has seen it.
  if (!isBlind && (input === 'press' || series.beganAt > changed)) unseen.delete(window)
  return isBlind || unseen.has(window)
}

const isInFront = (window: Gtk.Widget) => window instanceof Gtk.Window && window.is_active

function noteChange(...inputs: readonly Input[]): void {
  latestChangeAt = now()
  for (const input of inputs) changedAt[input] = latestChangeAt
}

function noteComing(place: Gtk.Widget): void {
  latestChangeAt = now()
  cameAt.set(place, latestChangeAt)
}

/** The window is getting smaller. It keeps the keyboard. */
export function noteUncovered(window: Gtk.Widget): void {
  if (isInFront(window)) noteChange('press')
}

/** A framed site has led the page around it on, and other buttons are where the person was pressing. */
export function notePageReplaced(view: Gtk.Widget): void {
  if (isInFront(view.get_toplevel())) noteComing(view)
}

const closingThemselves = new WeakSet<Gtk.Widget>()

/** A page wants its window closed. Whoever closes one after the other by themselves may be as quick as they like. */
export const noteOwnClosing = (window: Gtk.Widget): void => void closingThemselves.add(window)

/** To be called when a window is about to go. From one that nobody uses, that takes no press. */
export function noteGoing(window: Gtk.Widget): void {
  if (closingThemselves.has(window) && isInFront(window)) noteChange('press', 'key')
}

/** A window is about to come forward. Over another program it does so for a link, which a web site can follow at any moment. */
export function noteComingForward(): void {
  const isOverOthers = now() - series.lastAt >= CALM_MS && !Gtk.Window.list_toplevels().some(isInFront)
  if (isOverOthers) noteChange('press', 'key')
}

/**
 * A link is about to bring the window over the one in which somebody is at work. It may be a stranger's, who would read the rest
 * of what is being typed, however long that is. Whoever has paused may have opened it themselves, in the system's menu, and
 * begins there at once.
 */
export function noteComingUnasked(window: Gtk.Widget): void {
  const isAtWork = now() - series.lastAt < BLIND_MS && Gtk.Window.list_toplevels().some(isInFront)
  if (!isAtWork || isInFront(window)) return
  noteComing(window)
  unseen.add(window)
}
