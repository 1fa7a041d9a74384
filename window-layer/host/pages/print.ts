import type WebKit2 from 'gi://WebKit2?version=4.1'

/**
 * A page gets one print dialog for each press, and one for the press that opened it. The dialog holds its window, so
 * a page that prints without end would keep the person from closing it.
 */
export function printOncePerPress(view: WebKit2.WebView): void {
  let pressed = true
  const notePress = () => {
    pressed = true
    return false
  }
  view.connect('button-press-event', notePress)
  view.connect('key-press-event', notePress)
  view.connect('touch-event', notePress)
  view.connect('print', () => {
    const refused = !pressed
    pressed = false
    return refused
  })
}
