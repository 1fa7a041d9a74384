import Gdk from 'gi://Gdk?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import { isOwnAddress } from '../../wire'
import { siteOf } from '../gjs'
import { noteUse } from './presses'
import { callInWorld } from './scripts'

type Direction = 'back' | 'forward'

const SIDE_BUTTONS: Readonly<Record<number, Direction>> = { 8: 'back', 9: 'forward' }

/** Web pages stay with their site. Of our own, one may have come from files that have since been deleted. */
const groundOf = (address: string) => (isOwnAddress(address) ? address.split(/[?#]/, 1)[0] : siteOf(address))

/**
 * A step through the page's history, for the mouse's side buttons and for Alt with an arrow. The page takes it itself: where the
 * engine is told to, the view names the next address before anybody is asked about it, as if the page were there already.
 */
export function walkHistory(view: WebKit2.WebView, direction: Direction): void {
  const steps = view.get_back_forward_list()
  const next = direction === 'back' ? steps.get_back_item() : steps.get_forward_item()
  const ground = groundOf(view.get_uri() ?? '')
  if (next && ground && groundOf(next.get_uri()) === ground)
    void callInWorld(view, 'walkHistory', direction === 'back' ? -1 : 1)
}

/** The engine would hand the page a left press, which opens menus. Returns whether the button is one of these. */
export function takeSideButton(event: Gdk.Event, view: WebKit2.WebView): boolean {
  const direction = SIDE_BUTTONS[event.get_button()[1]]
  if (direction && event.get_event_type() === Gdk.EventType.BUTTON_PRESS) {
    noteUse(view)
    walkHistory(view, direction)
  }
  return direction !== undefined
}
