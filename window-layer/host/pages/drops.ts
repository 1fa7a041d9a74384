// Where a page takes nothing, the engine opens the address of what is dropped there, in the place of the page. It may come from
// a stranger's page, which needs no more than that somebody drags something out of it.
import GObject from 'gi://GObject?version=2.0'
import type Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'

/** The kinds of data in which the engine looks for an address. */
const ADDRESSES = ['text/uri-list', '_NETSCAPE_URL']

/** The engine reads past all blanks in an address. */
const isScript = (line: string) => /^javascript:/i.test(line.replace(/[\0- ]/g, ''))

/** By view, the addresses of what was dragged over it last, by their kind of data and as the engine spells them. */
const dragged = new WeakMap<Gtk.Widget, Readonly<Record<string, readonly string[]>>>()

export function watchDrops(view: WebKit2.WebView): void {
  view.connect('drag-data-received', (_view, _context, _x, _y, data) => {
    // GJS gives kinds as texts, whatever the types say.
    const kind = String(data.get_target())
    if (!ADDRESSES.includes(kind)) return
    const lines = new TextDecoder().decode(data.get_data()).split(/[\r\n]+/)
    // It would run in the page, and nobody is asked about that.
    if (lines.some(isScript)) {
      GObject.signal_stop_emission_by_name(view, 'drag-data-received')
      return
    }
    const addresses = lines.map((line) => WebKit2.URIRequest.new(line).get_uri())
    dragged.set(view, { ...dragged.get(view), [kind]: addresses })
  })
}

export const wasDropped = (view: WebKit2.WebView, address: string): boolean =>
  Object.values(dragged.get(view) ?? {}).some((addresses) => addresses.includes(address))
