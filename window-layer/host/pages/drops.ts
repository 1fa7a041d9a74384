import GObject from 'gi://GObject?version=2.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import { OWN_SCHEME } from '../../wire'

/** The kinds of data in which the engine looks for an address. */
const ADDRESSES = ['text/uri-list', '_NETSCAPE_URL']

const REFUSED = new RegExp(`^(javascript|${OWN_SCHEME}):`, 'i')

/** The engine reads past all blanks in an address. */
const isRefused = (line: string) => REFUSED.test(line.replace(/[\0- ]/g, ''))

/**
 * Where a page takes nothing, the engine opens the address of what is dropped there. A script would run in the page without a
 * question to anybody, and an address of ours would put another app in its place: a stranger's page would need no more than
 * that somebody drags something out of it.
 */
export function refuseHostileDrops(view: WebKit2.WebView): void {
  view.connect('drag-data-received', (_view, _context, _x, _y, data) => {
    // GJS gives kinds as texts, whatever the types say.
    if (!ADDRESSES.includes(String(data.get_target()))) return
    const lines = new TextDecoder().decode(data.get_data()).split(/[\r\n]+/)
    if (lines.some(isRefused)) GObject.signal_stop_emission_by_name(view, 'drag-data-received')
  })
}
