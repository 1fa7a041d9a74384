// A framed site can show pages of the site around it within itself, and have them without scripts, or go a step back there. The
// engine takes what comes next for the doing of the page that is shown, and loads it as the person.
import Soup from 'gi://Soup?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import { callInWorld } from './scripts'

const { LINK_CLICKED, FORM_SUBMITTED, BACK_FORWARD } = WebKit2.NavigationType

/** With it, the request gets none of the cookies that are for the site alone: see `from-elsewhere.h`. */
const FROM_ELSEWHERE = { 'X-Orvek-From-Elsewhere': '1' }

/** Of addresses as the engine spells them. A page without an origin says "null". */
const URL_HOST = /^https?:\/\/(?:[^/?#]*@)?(\[[^\]]*\]|[^/?#:]+)/

/** As in `registered-name.h`. */
function registeredName(address: string): string | null {
  const host = URL_HOST.exec(address)?.[1] ?? null
  try {
    return host && Soup.tld_get_base_domain(host)
  } catch {
    // A number, or a name of a local network.
    return host
  }
}

/** `origins` are what the frame's own watcher has told of it, and of what lies around it. */
export async function headersForFrame(
  view: WebKit2.WebView,
  type: WebKit2.NavigationType,
  address: string,
  origins: readonly string[],
): Promise<Readonly<Record<string, string>>> {
  if (![LINK_CLICKED, FORM_SUBMITTED, BACK_FORWARD].includes(type)) return {}
  if (origins.every((origin) => registeredName(origin) === registeredName(address))) return {}
  return (await callInWorld(view, 'hasFramesInForeign')) ? FROM_ELSEWHERE : {}
}
