import GLib from 'gi://GLib?version=2.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import { finished } from '../gjs'

const RULES = [{ trigger: { 'url-filter': '.*', 'resource-type': ['csp-report'] }, action: { type: 'block' } }]

let filter: Promise<WebKit2.UserContentFilter> | undefined

function makeFilter(): Promise<WebKit2.UserContentFilter> {
  const folder = `${GLib.get_user_runtime_dir()}/${GLib.get_prgname()}-filters`
  const store = new WebKit2.UserContentFilterStore({ path: folder })
  const rules = new GLib.Bytes(new TextEncoder().encode(JSON.stringify(RULES)))
  return finished(
    (done) => store.save('no-reports', rules, null, done),
    (result) => store.save_finish(result),
  )
}

/**
 * A document can have a content policy of its own, and an address that the engine tells of what this policy refused. No
 * policy is asked about that. So a document that may reach nobody could say there what it knows.
 */
export function refuseReports(scripts: WebKit2.UserContentManager): void {
  filter ??= makeFilter()
  filter.then(
    (made) => scripts.add_filter(made),
    (error: unknown) => printerr(`pages can send reports of their content policies: ${error}`),
  )
}
