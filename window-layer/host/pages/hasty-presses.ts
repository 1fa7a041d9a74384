// A page chooses the moment at which it asks for a file. Somebody who plays a fast game there would press on, and give it the
// file that happens to be under their pointer or their arrow keys. The same goes for every question that a page can lead to.
import Gdk from 'gi://Gdk?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'
import { BLIND_MS, CALM_MS } from '../../../shared/kit/presses/times'
import { ENTER_KEYS, followPress, SPACE_KEYS } from '../windows/repeated-presses'

const { CONTROL_MASK, MOD1_MASK } = Gdk.ModifierType

/** All others only write, as the name of a file, or lead to where something could be accepted. */
function canAccept(event: Gdk.Event, isInField: boolean): boolean {
  const [key, held] = [event.get_keyval()[1], event.get_state()[1]]
  if (ENTER_KEYS.includes(key) || (held & MOD1_MASK) !== 0) return true
  return !isInField && (SPACE_KEYS.includes(key) || (held & CONTROL_MASK) !== 0)
}

/** What each dialog hears presses by. It lives only as long as something holds it. */
const listening = new WeakMap<Gtk.Widget, Gtk.Gesture>()

/** Until nobody has pressed anything for a moment, the dialog takes no press that could be a yes, but for what was written. */
export function waitForCalm(dialog: Gtk.Window): void {
  if (listening.has(dialog)) return
  // Whoever saves a file by a double press would else also say yes to whether it takes the place of their own.
  ignoreHastyPresses(dialog)
  let isCalm = false
  let timer: ReturnType<typeof setTimeout>
  /** When something was last pressed that could be a yes. */
  let refusedAt = Date.now()
  const wait = () => {
    clearTimeout(timer)
    timer = setTimeout(() => {
      isCalm = true
    }, CALM_MS)
  }
  const refuse = () => {
    refusedAt = Date.now()
    wait()
  }
  // Only so does a press reach none of the dialog's own parts.
  const pointer = new Gtk.GestureMultiPress({
    widget: dialog,
    button: 0,
    propagation_phase: Gtk.PropagationPhase.CAPTURE,
  })
  listening.set(dialog, pointer)
  pointer.connect('pressed', () => {
    const event = Gtk.get_current_event()
    if (event) followPress(event, dialog)
    if (isCalm) return
    refuse()
    pointer.set_state(Gtk.EventSequenceState.CLAIMED)
  })
  dialog.connect('event', (_dialog, event) => {
    const type = event.get_event_type()
    if (type === Gdk.EventType.KEY_PRESS || type === Gdk.EventType.KEY_RELEASE) followPress(event, dialog)
    if (isCalm || type !== Gdk.EventType.KEY_PRESS) return false
    const isInField = dialog.get_focus() instanceof Gtk.Entry
    const isYes = canAccept(event, isInField)
    if (isYes && isInField && Date.now() - refusedAt >= BLIND_MS) return false
    if (isYes) refuse()
    else wait()
    return isYes
  })
  dialog.connect('destroy', () => clearTimeout(timer))
  wait()
}

const isDialog = (widget: Gtk.Widget): boolean => widget instanceof Gtk.Dialog

/** For all dialogs over the page, or over another dialog, also those that the engine opens: it tells nobody of them. */
export function ignoreHastyPresses(below: Gtk.Widget): void {
  // A dialog takes the keyboard from its window before it is seen, and this tells of it at once.
  below.connect('grab-notify', () => {
    const window = below.get_toplevel()
    const dialog = window instanceof Gtk.Window && window.get_group().get_current_grab()
    if (dialog instanceof Gtk.Window && isDialog(dialog)) waitForCalm(dialog)
  })
}
