import GObject from 'gi://GObject?version=2.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'

/**
 * No tooltip shows from a press until the pointer moves again. The engine learns of a changed tooltip only at such a
 * move, and would lay the old one over whatever the press has opened.
 */
export function endTooltipsAtPress(view: WebKit2.WebView): void {
  let pressed = false
  const note = (now: boolean) => () => {
    pressed = now
    return false
  }
  view.connect('button-press-event', note(true))
  view.connect('motion-notify-event', note(false))
  view.connect('query-tooltip', () => {
    if (pressed) GObject.signal_stop_emission_by_name(view, 'query-tooltip')
    return false
  })
}
