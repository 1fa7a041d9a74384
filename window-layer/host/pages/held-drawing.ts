// Asked to draw a view that has no picture yet, the engine stops this whole process for half a second to wait for
// one, at each frame. A page that is still starting sends none, so every window would freeze.
import WebKit2 from 'gi://WebKit2?version=4.1'

const { COMMITTED, FINISHED } = WebKit2.LoadEvent

/** What lies under it shows. Its page runs on, and snapshots can be taken. Answers the way to have it drawn again. */
export function holdDrawing(view: WebKit2.WebView): () => void {
  const holding = view.connect('draw', (_view, surface) => {
    // A server or a proxy may ask for a password before there is any page, and the engine's box for that lies in the view.
    view.forall((child) => view.propagate_draw(child, surface))
    // Or it would keep the window's pixels until it is collected.
    surface.$dispose()
    return true
  })
  return () => {
    view.disconnect(holding)
    view.queue_draw()
  }
}

/**
 * Draws the view from its first document on, and a plain one once that has loaded. Before, it has no frame yet. Nor can a frame be
 * waited for: newer engines make no further one until the last was drawn.
 */
export function drawOnceReady(view: WebKit2.WebView, plain: boolean): void {
  let release: (() => void) | null = holdDrawing(view)
  view.connect('load-changed', (_view, event) => {
    if (event !== (plain ? FINISHED : COMMITTED)) return
    release?.()
    release = null
  })
  view.connect('web-process-terminated', () => {
    release ??= holdDrawing(view)
  })
}
