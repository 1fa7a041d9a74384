import Gdk from 'gi://Gdk?version=3.0'
import GLib from 'gi://GLib?version=2.0'
import Gtk from 'gi://Gtk?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import { LastPress } from '../../wire/last-press'

const lastPresses = new WeakMap<Gtk.Widget, LastPress>()
/** That of the page which the person has used last. */
let latest: LastPress | undefined

/** A clock that nobody can set. */
export const now = () => GLib.get_monotonic_time() / 1000

function use(view: WebKit2.WebView): LastPress | undefined {
  latest = lastPresses.get(view)
  return latest
}

/** The person has pressed something in the page, with the pointer or with a key. */
export const notePress = (view: WebKit2.WebView): void => use(view)?.note(now())

/** The person uses the page, and has pressed nothing in it. */
export const noteUse = (view: WebKit2.WebView): void => use(view)?.typed(now())

/**
 * Whether a press in the page pays for what it is about to do. Each pays once. Whoever has gone on to another page of the window,
 * such as the chat, would write into what opens there what is meant for that one.
 */
export const takePress = (view: WebKit2.WebView): boolean =>
  lastPresses.get(view) === latest && (latest?.take(now()) ?? false)

/** The same for a file that is about to be saved, which may come long after the press. */
export const takePressForFile = (view: WebKit2.WebView | null): boolean =>
  (view && lastPresses.get(view)?.takeForFile(now())) ?? false

/** Whether the person has pressed or typed something in the page just now, and since then. */
export const isInUse = (view: WebKit2.WebView, since?: number): boolean =>
  lastPresses.get(view)?.isInUse(now(), since) ?? false

export const noteRequest = (view: WebKit2.WebView, address: string, isRedirect: boolean): void =>
  lastPresses.get(view)?.requested(address, isRedirect, now())

export const noteAnswer = (view: WebKit2.WebView, address: string, isFile: boolean): void =>
  lastPresses.get(view)?.answered(address, isFile, now())

/** Only the page's own world knows whether a key presses something, so its watcher tells of keys. */
export function watchPresses(view: WebKit2.WebView): void {
  lastPresses.set(view, new LastPress())
  const pressed = () => {
    notePress(view)
    return false
  }
  view.connect('key-press-event', () => {
    noteUse(view)
    return false
  })
  view.connect('touch-event', (_view, event) => event.get_event_type() === Gdk.EventType.TOUCH_BEGIN && pressed())
  // A row of the page's menu is pressed outside the page, right after the menu has closed.
  view.connect('context-menu-dismissed', pressed)
}

/** To be called when a window is no longer in front. */
export function forgetPressesIn(widget: Gtk.Widget): void {
  lastPresses.get(widget)?.forget()
  if (widget instanceof Gtk.Container) for (const child of widget.get_children()) forgetPressesIn(child)
}
