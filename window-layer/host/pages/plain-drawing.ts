// Asked to draw a view that has no graphics card and no picture yet, the engine stops this whole process for half a
// second to wait for one, at each frame. A page that is still loading sends none, so every window would freeze.
import WebKit2 from 'gi://WebKit2?version=4.1'
import { nextFrame } from './scripts'

/** Its page runs on, and snapshots can be taken. Answers the way to have it drawn again. */
export function holdDrawing(view: WebKit2.WebView): () => void {
  const holding = view.connect('draw', (_view, surface) => {
    // Or it would keep the window's pixels until it is collected.
    surface.$dispose()
    return true
  })
  return () => {
    view.disconnect(holding)
    view.queue_draw()
  }
}

/** Draws the view from the moment that its page has made a frame on the screen, which is when it has a picture. */
export function drawFromFirstFrame(view: WebKit2.WebView): void {
  let release: (() => void) | null = holdDrawing(view)
  async function awaitFrame(): Promise<void> {
    if (!release || !(await nextFrame(view))) return
    release?.()
    release = null
  }
  // The wait ends with its document.
  view.connect('load-changed', (_view, event) => {
    if (event === WebKit2.LoadEvent.COMMITTED) void awaitFrame()
  })
  view.connect('web-process-terminated', () => {
    release ??= holdDrawing(view)
  })
}
