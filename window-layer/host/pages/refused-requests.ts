import GLib from 'gi://GLib?version=2.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import type { FencedFrames } from '../../../shared/kit/pages/fence-event'
import { finished } from '../gjs'

// A document can have a content policy of its own, and an address that the engine tells of what this policy refused.
const NO_REPORTS = [{ trigger: { 'url-filter': '.*', 'resource-type': ['csp-report'] }, action: { type: 'block' } }]

const startingWith = (address: string) => `^${address.replace(/[.?+*()[\]{}|\\^$]/g, '\\$&')}`

/** A rule to ignore takes back those before it. */
const fenceFor = (frames: FencedFrames) => [
  // The engine asks no content policy for the pictures of a placeholder, a slider's thumb or another part of its own controls. So
  // a document whose policy lets it reach nobody could say in their addresses what it knows. From 2.52 on, it doesn't ask filters
  // about them either.
  {
    trigger: {
      'url-filter': '^https?:',
      'resource-type': ['image', 'svg-document'],
      'if-frame-url': ['^about:srcdoc', '^data:'],
    },
    action: { type: 'block' },
  },
  ...[
    ...frames.flatMap(([address, sites]) =>
      sites.map((site) => ({ 'url-filter': startingWith(`${site}/`), 'if-frame-url': [startingWith(address)] })),
    ),
    // The view may go on to a web page, which frames whatever it likes.
    { 'url-filter': '.*', 'if-top-url': ['^https?:'] },
  ].map((trigger) => ({ trigger, action: { type: 'ignore-previous-rules' } })),
]

let store: WebKit2.UserContentFilterStore | undefined

/** A view has one filter of each name, the last. They are made in turn. */
function makeFilter(name: string, rules: readonly object[]): Promise<WebKit2.UserContentFilter> {
  store ??= new WebKit2.UserContentFilterStore({ path: `${GLib.get_user_runtime_dir()}/${GLib.get_prgname()}-filters` })
  const filters = store
  const text = new GLib.Bytes(new TextEncoder().encode(JSON.stringify(rules)))
  return finished(
    (done) => filters.save(name, text, null, done),
    (result) => filters.save_finish(result),
  )
}

const addFilter = (scripts: WebKit2.UserContentManager, filter: Promise<WebKit2.UserContentFilter>) =>
  filter.then(
    (made) => scripts.add_filter(made),
    (error: unknown) => printerr(`pages can get around their content policies: ${error}`),
  )

let noReports: Promise<WebKit2.UserContentFilter> | undefined

export function refuseReports(scripts: WebKit2.UserContentManager): void {
  noReports ??= makeFilter('no-reports', NO_REPORTS)
  void addFilter(scripts, noReports)
}

/** Refuses what framed documents could tell others by although their content policies let them reach nobody. */
export const fenceFrames = (scripts: WebKit2.UserContentManager, frames: FencedFrames): Promise<void> =>
  addFilter(scripts, makeFilter('fence', fenceFor(frames)))
