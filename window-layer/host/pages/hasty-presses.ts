// Whoever saves a file by a double press would say yes to whether it takes the place of their own. So dialogs take no press that was
// meant for something else, as views don't.
import Gdk from 'gi://Gdk?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'
import { followPress, isWriting } from '../windows/repeated-presses'

const { KEY_PRESS, KEY_RELEASE } = Gdk.EventType

/** What each dialog hears presses by. It lives only as long as something holds it. */
const listening = new WeakMap<Gtk.Widget, Gtk.Gesture>()

export function ignoreHastyPresses(dialog: Gtk.Window): void {
  if (listening.has(dialog)) return
  watchForDialogs(dialog)
  // Only so does a press reach none of the dialog's own parts.
  const pointer = new Gtk.GestureMultiPress({
    widget: dialog,
    button: 0,
    propagation_phase: Gtk.PropagationPhase.CAPTURE,
  })
  listening.set(dialog, pointer)
  pointer.connect('pressed', () => {
    const event = Gtk.get_current_event()
    if (event && followPress(event, dialog).isMeantElsewhere) pointer.set_state(Gtk.EventSequenceState.CLAIMED)
  })
  // The dialog may come by itself while somebody writes, and the blank after a word would answer it. So it waits until they pause.
  let isUnseen = isWriting()
  dialog.connect('event', (_dialog, event) => {
    const type = event.get_event_type()
    if (type !== KEY_PRESS && type !== KEY_RELEASE) return false
    isUnseen &&= isWriting()
    return followPress(event, dialog).isMeantElsewhere || (isUnseen && type === KEY_PRESS)
  })
}

const isDialog = (widget: Gtk.Widget): boolean => widget instanceof Gtk.Dialog

/** For all dialogs over the page, or over another dialog, also those that the engine opens: it tells nobody of them. */
export function watchForDialogs(below: Gtk.Widget): void {
  // A dialog takes the keyboard from its window before it is seen, and this tells of it at once.
  below.connect('grab-notify', () => {
    const window = below.get_toplevel()
    const dialog = window instanceof Gtk.Window && window.get_group().get_current_grab()
    if (dialog instanceof Gtk.Window && isDialog(dialog)) ignoreHastyPresses(dialog)
  })
}
