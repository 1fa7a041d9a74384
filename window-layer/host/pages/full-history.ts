import type WebKit2 from 'gi://WebKit2?version=4.1'
import { readText, whenIdle } from '../gjs'

const BYTES_OF_BLOCK = 4096
/** Dozens of windows take no more. */
const MOST_BYTES = 1.5e9
/** What came since the last step may be another window's, so one step says nothing of its page. */
const MOST_BYTES_OF_PAGE = 5e8

/** What all windows had taken up at the last step of any page. */
let bytes = 0

/**
 * With each step of a page or of a frame in it, the engine keeps in this process what all fields hold then. A framed site can fill
 * fields and take steps by itself, until no memory is left and all windows end.
 */
export function watchHistory(view: WebKit2.WebView, isFull: () => void): void {
  let ofPage = 0
  view.get_back_forward_list().connect('changed', () => {
    const before = bytes
    bytes = Number(readText('/proc/self/statm').split(' ')[1]) * BYTES_OF_BLOCK
    ofPage += Math.max(0, bytes - before)
    if (bytes > MOST_BYTES && ofPage > MOST_BYTES_OF_PAGE) whenIdle(isFull)
  })
}
