// Whoever presses a dialog's button twice closes the dialog with the first press. The second falls on what lay behind, and
// must press nothing there.
import Gdk from 'gi://Gdk?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import { isOutdated } from './outdated-input'

interface Press {
  /** In milliseconds, as the display counts them. */
  readonly time: number
  /** On the screen. */
  readonly x: number
  readonly y: number
}

let closing: Press | undefined

function pressOf(event: Gdk.Event): Press {
  const [, x, y] = event.get_root_coords()
  return { time: event.get_time(), x, y }
}

/** To be called when a dialog closes, while the event that closes it is being handled. */
export function noteClosingPress(): void {
  const event = Gtk.get_current_event()
  closing = event?.get_event_type() === Gdk.EventType.BUTTON_RELEASE ? pressOf(event) : undefined
}

function isSecondHalf(event: Gdk.Event): boolean {
  const settings = Gtk.Settings.get_default()
  const first = closing
  closing = undefined
  if (!first || !settings) return false
  const { time, x, y } = pressOf(event)
  return (
    time - first.time <= settings.gtk_double_click_time &&
    Math.hypot(x - first.x, y - first.y) <= settings.gtk_double_click_distance
  )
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
