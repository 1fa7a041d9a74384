import GObject from 'gi://GObject?version=2.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'

/** The kinds of data in which the engine looks for an address. */
const ADDRESSES = ['text/uri-list', '_NETSCAPE_URL']

/** The engine reads past all blanks in an address. */
const isScript = (line: string) => /^javascript:/i.test(line.replace(/[\0- ]/g, ''))

/**
 * Where a page takes nothing, the engine opens the address of what is dropped there, and runs a script in the page without
 * asking anybody. A stranger's page, or a frame in ours, would need no more than that something is dragged out of it.
 */
export function refuseDroppedScripts(view: WebKit2.WebView): void {
  view.connect('drag-data-received', (_view, _context, _x, _y, data) => {
    // GJS gives kinds as texts, whatever the types say.
    if (!ADDRESSES.includes(String(data.get_target()))) return
    const lines = new TextDecoder().decode(data.get_data()).split(/[\r\n]+/)
    if (lines.some(isScript)) GObject.signal_stop_emission_by_name(view, 'drag-data-received')
  })
}
