import Atk from 'gi://Atk?version=1.0'
import Gdk from 'gi://Gdk?version=3.0'
import type Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import Gtk from 'gi://Gtk?version=3.0'
import { callBus } from './bus'

const ASK_LISTENERS = [
  'org.a11y.atspi.Registry',
  '/org/a11y/atspi/registry/deviceeventcontroller',
  'org.a11y.atspi.DeviceEventController',
  'NotifyListenersSync',
] as const

/** The service itself gives up sooner on a reader that hangs. Neither may cost the person their keyboard. */
const LONGEST_WAIT_MS = 3000

/** GTK numbers them from 1, and adds another each time a reader comes. */
const MOST_LISTENERS = 16

/** The character that a key writes, or else its name. */
function textOf(keyval: number): string {
  const character = String.fromCodePoint(Gdk.keyval_to_unicode(keyval))
  return /^[^\s\p{C}]$/u.test(character) ? character : (Gdk.keyval_name(keyval) ?? '')
}

const isKey = (event: Gdk.Event) =>
  event.get_event_type() === Gdk.EventType.KEY_PRESS || event.get_event_type() === Gdk.EventType.KEY_RELEASE

function describe(event: Gdk.Event): GLib.Variant {
  const isRelease = event.get_event_type() === Gdk.EventType.KEY_RELEASE
  const [keyval, keycode] = [event.get_keyval()[1], event.get_keycode()[1]]
  const held = event.get_state()[1] & 0xffff
  // The service refuses the types that its own description names.
  return new GLib.Variant('((uiiiisb))', [
    [Number(isRelease), keyval, keycode, held, event.get_time(), textOf(keyval), true],
  ])
}

let isAsking = false

/**
 * Has the reader say of each key whether it is one of its commands, while all else goes on. GTK would stand still until
 * then: when the reader waits for a page, and that page for an answer from here, for most of a second at every letter.
 */
export function askReaderAboutKeys(bus: Gio.DBusConnection): void {
  if (isAsking) return
  isAsking = true
  let queue = Promise.resolve()
  Gdk.event_handler_set((event) => {
    if (!isKey(event)) {
      Gtk.main_do_event(event)
      return
    }
    for (let id = 1; id <= MOST_LISTENERS; id++) Atk.remove_key_event_listener(id)
    // The event itself is gone by the time of the answer.
    const copy = event.copy()
    queue = queue.then(async () => {
      const answer = callBus<[boolean]>(bus, ASK_LISTENERS, describe(copy), LONGEST_WAIT_MS)
      const [isCommand] = await answer.catch(() => [false])
      // Its window may have closed meanwhile.
      if (!isCommand && copy.get_window()?.is_destroyed() === false) Gtk.main_do_event(copy)
    })
  })
}
