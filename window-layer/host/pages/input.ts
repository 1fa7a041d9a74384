import Gdk from 'gi://Gdk?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import type { InputKind } from '../../port/page'

/** Pointer and wheel send hundreds of events a second; listeners only want to know that it happened. */
const REPEAT_MS = 250

export function watchInput(view: WebKit2.WebView, tell: (kind: InputKind) => void): void {
  const toldAt = new Map<InputKind, number>()

  function told(kind: InputKind): false {
    tell(kind)
    return false
  }

  function toldNowAndThen(kind: InputKind): false {
    if (Date.now() - (toldAt.get(kind) ?? 0) < REPEAT_MS) return false
    toldAt.set(kind, Date.now())
    return told(kind)
  }

  view.connect('key-press-event', () => told('keyDown'))
  view.connect('drag-drop', () => told('drop'))
  view.connect('scroll-event', () => toldNowAndThen('mouseWheel'))
  view.connect('motion-notify-event', () => toldNowAndThen('mouseMove'))
  view.connect(
    'touch-event',
    (_view, event) => event.get_event_type() === Gdk.EventType.TOUCH_BEGIN && told('touchStart'),
  )
}
