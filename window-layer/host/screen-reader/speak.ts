import Atk from 'gi://Atk?version=1.0'
import Gtk from 'gi://Gtk?version=3.0'

/** A reader asks for a message's words a moment after it has heard of it, when the next may have come. */
const KEPT_MESSAGES = 4

const messages = new WeakMap<Gtk.Window, Gtk.Label[]>()

/** Has the screen reader say a text, as a message that has just appeared in this window. */
export function speak(window: Gtk.Window, text: string): void {
  const content = window.get_child()
  if (!(content instanceof Gtk.Box)) return
  // A new label each time: readers remember what they once asked a label for. Nobody sees it.
  const label = new Gtk.Label({ no_show_all: true })
  const message = label.get_accessible()
  message.set_role(Atk.Role.NOTIFICATION)
  message.set_name(text)
  content.add(label)
  message.notify_state_change(Atk.StateType.SHOWING, true)

  const kept = [...(messages.get(window) ?? []), label]
  if (kept.length > KEPT_MESSAGES) kept.shift()?.destroy()
  messages.set(window, kept)
}
