// A page can have the engine show a field's bubble, its calendar or the list of what it proposes. These lie over all of the
// page, and a frame in it can bring them up by itself, with words of its own. While our page asks the person something, that
// would put another question above the buttons.
import Gdk from 'gi://Gdk?version=3.0'
import GObject from 'gi://GObject?version=2.0'
import Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import { whenIdle } from '../gjs'

/** The views whose pages ask now, and the style that their windows have meanwhile. */
const asking = new WeakSet<Gtk.Widget>()
const ASKS = 'asks'

let isPrepared = false

function prepare(): void {
  const screen = Gdk.Screen.get_default()
  if (isPrepared || !screen) return
  isPrepared = true
  const style = new Gtk.CssProvider()
  // The engine ends a bubble that somebody else hides, and crashes if it is just about to show it.
  style.load_from_data(`window.${ASKS} popover { opacity: 0 }`)
  Gtk.StyleContext.add_provider_for_screen(screen, style, Gtk.STYLE_PROVIDER_PRIORITY_APPLICATION)
  // A list is a window of its own, and the engine has no signal for it. When widgets are only being shown, some belong to nobody
  // yet. GJS would take those, and GTK then misses them, as a label of its file chooser.
  GObject.signal_add_emission_hook(GObject.signal_lookup('map', Gtk.Widget.$gtype), 0, (_hint, [shown]) => {
    if (shown instanceof Gtk.Window && shown.get_type_hint() === Gdk.WindowTypeHint.COMBO) {
      const view = shown.get_attached_to()
      if (view && asking.has(view)) shown.hide()
    }
    return true
  })
}

export function noteQuestion(view: WebKit2.WebView, asks: boolean): void {
  // Another view of the window may ask.
  if (asks === asking.has(view)) return
  const style = view.get_toplevel().get_style_context()
  if (asks) {
    prepare()
    asking.add(view)
    style.add_class(ASKS)
  } else {
    asking.delete(view)
    style.remove_class(ASKS)
  }
}

export function keepQuestionsClear(view: WebKit2.WebView): void {
  view.connect('show-option-menu', (_view, menu) => {
    if (!asking.has(view)) return false
    whenIdle(() => menu.close())
    return true
  })
  // The question has gone with its page.
  view.connect('load-changed', (_view, event) => event === WebKit2.LoadEvent.COMMITTED && noteQuestion(view, false))
}
