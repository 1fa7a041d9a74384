import Gdk from 'gi://Gdk?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import { holdBehindKeys } from '../windows/keys'
import { unmeantPressesOn } from '../windows/repeated-presses'
import { takeSideButton } from './history-steps'
import { notePress } from './presses'

/** The page gets only those presses of the pointer that nothing here takes before. `tell` hears of each that is meant for it. */
export function leadPointer(view: WebKit2.WebView, tell: () => void): void {
  const isUnmeant = unmeantPressesOn(view)
  const isTaken = (event: Gdk.Event): boolean => {
    if (holdBehindKeys(event, view) || isUnmeant(event)) return true
    const isPress = event.get_event_type() !== Gdk.EventType.BUTTON_RELEASE
    if (isPress) tell()
    if (takeSideButton(event, view)) return true
    if (isPress) notePress(view)
    return false
  }
  // GJS hands over the general event, whatever the types say.
  view.connect('button-press-event', (_view, event) => isTaken(event as unknown as Gdk.Event))
  view.connect('button-release-event', (_view, event) => isTaken(event as unknown as Gdk.Event))
}
