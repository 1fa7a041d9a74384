import Gdk from 'gi://Gdk?version=3.0'
import GObject from 'gi://GObject?version=2.0'
import Gtk from 'gi://Gtk?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'

const MOST_LETTERS = 1000
const MOST_LINES = 40

function labelIn(widget: Gtk.Widget | null): Gtk.Label | undefined {
  if (widget instanceof Gtk.Label) return widget
  return widget instanceof Gtk.Container ? widget.get_children().map(labelIn).find(Boolean) : undefined
}

/**
 * All windows stand still while a tooltip is laid out, and a page can give it millions of letters. The engine tells its
 * text to nobody, so it is read where the engine has put it, before it shows.
 */
function cut(tooltip: Gtk.Tooltip): void {
  for (const window of Gtk.Window.list_toplevels()) {
    const isTooltip = window instanceof Gtk.Window && window.get_type_hint() === Gdk.WindowTypeHint.TOOLTIP
    const text = isTooltip ? (labelIn(window)?.get_text() ?? '') : ''
    const shown = text.slice(0, MOST_LETTERS).split('\n', MOST_LINES).join('\n')
    if (shown !== text) tooltip.set_text(`${shown}…`)
  }
}

/**
 * No tooltip shows from a press until the pointer moves again. The engine learns of a changed tooltip only at such a
 * move, and would lay the old one over whatever the press has opened.
 */
export function tameTooltips(view: WebKit2.WebView): void {
  let isPressed = false
  const note = (now: boolean) => () => {
    isPressed = now
    return false
  }
  view.connect('button-press-event', note(true))
  view.connect('motion-notify-event', note(false))
  view.connect('query-tooltip', (_view, x, y, byKeyboard, tooltip) => {
    if (isPressed) GObject.signal_stop_emission_by_name(view, 'query-tooltip')
    if (isPressed || !view.vfunc_query_tooltip(x, y, byKeyboard, tooltip)) return false
    cut(tooltip)
    return true
  })
}
