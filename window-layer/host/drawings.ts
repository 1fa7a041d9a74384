import Gdk from 'gi://Gdk?version=3.0'
import GdkPixbuf from 'gi://GdkPixbuf?version=2.0'
import type Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import type { Size } from '../port/geometry'
import type { HandlersOf, ToHost } from '../wire'
import { colorOf, finished } from './gjs'
import { closeView } from './pages/close-view'
import { holdDrawing } from './pages/held-drawing'
import { textScale } from './system/text-scale'

const BETWEEN_PAINTS_MS = 30
const LOADS_NOTHING = "default-src 'none'; img-src data:; font-src data:; style-src 'unsafe-inline' data:"

class Drawing {
  readonly #window: Gtk.OffscreenWindow
  readonly #view: WebKit2.WebView
  #lastPaint: string | undefined
  #closed = false
  #failLoad: (error: unknown) => void = () => {}

  constructor(context: WebKit2.WebContext, { width, height }: Size) {
    this.#view = new WebKit2.WebView({
      web_context: context,
      default_content_security_policy: LOADS_NOTHING,
      settings: new WebKit2.Settings({
        enable_javascript: false,
        hardware_acceleration_policy: WebKit2.HardwareAccelerationPolicy.NEVER,
      }),
    })
    this.#view.set_background_color(colorOf('#00000000'))
    // Or a desktop with large text would get the picture's top left corner.
    this.#view.set_zoom_level(1 / textScale())
    holdDrawing(this.#view)
    this.#window = new Gtk.OffscreenWindow({ default_width: width, default_height: height })
    this.#window.add(this.#view)
    this.#window.show_all()
  }

  load(markup: string): Promise<void> {
    let navigations = 0
    // The markup's own load is the first; a refresh in it must not lead anywhere.
    this.#view.connect('decide-policy', (_view, decision, type) => {
      if (type === WebKit2.PolicyDecisionType.RESPONSE || navigations++ === 0) return false
      decision.ignore()
      return true
    })
    return new Promise((resolve, reject) => {
      this.#failLoad = reject
      this.#view.connect('load-changed', (_view, event) => {
        if (event === WebKit2.LoadEvent.FINISHED) resolve()
      })
      this.#view.connect('load-failed', (_view, _event, _address, error) => reject(error))
      this.#view.connect('web-process-terminated', () => reject(new Error('the drawing process ended')))
      this.#view.load_html(markup, null)
    })
  }

  async paint(): Promise<string | null> {
    if (this.#lastPaint) await new Promise((resolve) => setTimeout(resolve, BETWEEN_PAINTS_MS))
    if (this.#closed) throw new Error('the drawing is gone')
    const view = this.#view
    const surface = await finished(
      (done) =>
        view.get_snapshot(WebKit2.SnapshotRegion.VISIBLE, WebKit2.SnapshotOptions.TRANSPARENT_BACKGROUND, null, done),
      (result) => {
        // Asking for a picture that does not exist, as of a destroyed view or a dead page, ends this whole process.
        if (this.#closed || (result as Gio.Task).had_error()) throw new Error('the drawing is gone')
        return view.get_snapshot_finish(result) as Parameters<typeof Gdk.pixbuf_get_from_surface>[0]
      },
    )
    const { width, height } = view.get_allocation()
    // A dense screen's snapshot has more pixels than were asked for.
    const density = view.get_scale_factor()
    const png = Gdk.pixbuf_get_from_surface(surface, 0, 0, width * density, height * density)
      ?.scale_simple(width, height, GdkPixbuf.InterpType.BILINEAR)
      ?.save_to_bufferv('png', ['compression'], ['1'])
    if (!png) throw new Error('the engine painted nothing')
    const before = this.#lastPaint
    this.#lastPaint = GLib.base64_encode(png[1])
    return this.#lastPaint === before ? null : this.#lastPaint
  }

  close(): void {
    this.#closed = true
    this.#failLoad(new Error('the drawing is gone'))
    closeView(this.#view)
    this.#window.destroy()
  }
}

export function drawingHandlers(): HandlersOf<ToHost, 'drawing'> {
  const drawings = new Map<number, Drawing>()
  let context: WebKit2.WebContext | undefined
  return {
    'drawing.open'({ drawing: id, markup, size, sandbox }) {
      if (!context) {
        context = WebKit2.WebContext.new_ephemeral()
        context.set_sandbox_enabled(sandbox)
      }
      const drawing = new Drawing(context, size)
      drawings.set(id, drawing)
      return drawing.load(markup)
    },
    'drawing.paint': ({ drawing }) =>
      drawings.get(drawing)?.paint() ?? Promise.reject(new Error('the drawing is gone')),
    'drawing.close'({ drawing }) {
      drawings.get(drawing)?.close()
      drawings.delete(drawing)
    },
  }
}
