// Whoever presses a dialog's button twice, or Enter, closes the dialog with the first press. The second falls on what lay
// behind, and must press nothing there.
import Gdk from 'gi://Gdk?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import { isOutdated } from './outdated-input'

interface Press {
  /** Nothing for the pointer. */
  readonly key: number | undefined
  /** In milliseconds, as the display counts them. */
  readonly time: number
  /** On the screen, for the pointer. */
  readonly x: number
  readonly y: number
}

/** A button of a dialog is pressed once the key is let go. */
const { BUTTON_RELEASE, KEY_RELEASE, KEY_PRESS } = Gdk.EventType

let closing: Press | undefined

/** A key that is held repeats sooner. After longer it was let go over another program, which was told instead. */
export const LONGEST_REPEAT_MS = 1500

/** A key that went down in a dialog, and has not come up. GTK presses the button all the same after a moment. */
let held: Press | undefined

/** To be called for each dialog. */
export function noteHeldKeys(dialog: Gtk.Widget): void {
  dialog.connect('key-press-event', (_dialog, event) => {
    held = pressOf(event as unknown as Gdk.Event)
    return false
  })
  dialog.connect('key-release-event', () => {
    held = undefined
    return false
  })
}

function pressOf(event: Gdk.Event): Press {
  const [isKey, keycode] = event.get_keycode()
  const [, x, y] = event.get_root_coords()
  return { key: isKey ? keycode : undefined, time: event.get_time(), x, y }
}

/** To be called when a dialog closes, while the event that closes it is being handled. */
export function noteClosingPress(): void {
  const event = Gtk.get_current_event()
  const isPress = event && [BUTTON_RELEASE, KEY_RELEASE, KEY_PRESS].includes(event.get_event_type())
  closing = isPress ? pressOf(event) : undefined
}

function isSecondHalf(event: Gdk.Event): boolean {
  const settings = Gtk.Settings.get_default()
  const first = closing
  closing = undefined
  if (!first || !settings) return false
  const { key, time, x, y } = pressOf(event)
  return (
    key === first.key &&
    time - first.time <= settings.gtk_double_click_time &&
    Math.hypot(x - first.x, y - first.y) <= settings.gtk_double_click_distance
  )
}

/** To be asked about each key that goes down or comes up in a window. */
export function isSecondKey(event: Gdk.Event): boolean {
  const press = pressOf(event)
  const isHeld = held !== undefined && held.key === press.key && press.time - held.time < LONGEST_REPEAT_MS
  const isPressed = event.get_event_type() === KEY_PRESS
  held = isPressed && isHeld ? press : undefined
  return isPressed && (isHeld || isSecondHalf(event))
}

export function ignoreSecondPresses(view: WebKit2.WebView): void {
  let ignored = false
  view.connect('button-press-event', (_view, event) => {
    ignored = isOutdated('press', view) || isSecondHalf(event as unknown as Gdk.Event)
    return ignored
  })
  // The page would take its release alone for the end of an earlier press.
  view.connect('button-release-event', () => ignored)
}
