import WebKit2 from 'gi://WebKit2?version=4.1'
import { whenIdle } from '../gjs'
import { closeView } from '../pages/close-view'
import { startProcessOf } from '../pages/web-view'

/** A page that has not come by then is not coming. */
const KEPT_MS = 15_000

/**
 * Page processes started ahead of their pages, by profile. A sandboxed process starts only for a view, so each has an
 * empty one, which the page joins and then replaces.
 */
export class SpareViews {
  readonly #views = new Map<string, WebKit2.WebView>()

  make(profile: string, context: WebKit2.WebContext): void {
    if (this.#views.has(profile)) return
    const settings = new WebKit2.Settings({ hardware_acceleration_policy: WebKit2.HardwareAccelerationPolicy.NEVER })
    const view = new WebKit2.WebView({ web_context: context, settings })
    this.#views.set(profile, view)
    startProcessOf(view)
    setTimeout(() => this.drop(profile), KEPT_MS)
  }

  /** It lasts only for this turn: a view that is to share its process must be made at once. */
  take(profile: string): WebKit2.WebView | undefined {
    const view = this.#views.get(profile)
    this.#views.delete(profile)
    if (view) whenIdle(() => closeView(view))
    return view
  }

  drop(profile: string): void {
    this.take(profile)
  }
}
