import GLib from 'gi://GLib?version=2.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import { finished } from '../gjs'

const escaped = (address: string) => address.replace(/[.?+*()[\]{}|\\^$]/g, '\\$&')

/** A rule to ignore takes back those before it. `freeSites` are origins. */
const rulesFor = (freeSites: readonly string[]) => [
  // The engine asks no content policy for the pictures of a placeholder, a slider's thumb or another part of its own controls. So
  // a document whose policy lets it reach nobody could say in their addresses what it knows. Our pages frame those as `srcdoc`.
  {
    trigger: {
      'url-filter': '^https?:',
      'resource-type': ['image', 'svg-document'],
      'if-frame-url': ['^about:srcdoc'],
    },
    action: { type: 'block' },
  },
  ...[
    ...freeSites.map((site) => ({ 'url-filter': `^${escaped(site)}/` })),
    // Other sites frame whatever they like in this way.
    { 'url-filter': '.*', 'if-top-url': ['^https?:'] },
  ].map((trigger) => ({ trigger, action: { type: 'ignore-previous-rules' } })),
  // A document can have a content policy of its own, and an address that the engine tells of what this policy refused.
  { trigger: { 'url-filter': '.*', 'resource-type': ['csp-report'] }, action: { type: 'block' } },
]

let filter: Promise<WebKit2.UserContentFilter> | undefined

function makeFilter(freeSites: readonly string[]): Promise<WebKit2.UserContentFilter> {
  const folder = `${GLib.get_user_runtime_dir()}/${GLib.get_prgname()}-filters`
  const store = new WebKit2.UserContentFilterStore({ path: folder })
  const rules = new GLib.Bytes(new TextEncoder().encode(JSON.stringify(rulesFor(freeSites))))
  return finished(
    (done) => store.save('refused-requests', rules, null, done),
    (result) => store.save_finish(result),
  )
}

/** Refuses what a document could tell others by although its content policy lets it reach nobody. */
export function refuseRequests(scripts: WebKit2.UserContentManager, freeSites: readonly string[]): void {
  filter ??= makeFilter(freeSites)
  filter.then(
    (made) => scripts.add_filter(made),
    (error: unknown) => printerr(`pages can get around their content policies: ${error}`),
  )
}
