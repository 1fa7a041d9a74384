import { settings } from '@quendal/settings'
import type { HostNavigation } from '../applets/host/options'
import { type GoOptions, goToPlace, loadPlace, onPageStep, pagePlace } from '../page-history'
import { appletPlaceOf, routeOf } from './applet-path'
import { canGoOnTo, firstAppletOfPage } from './find-applet'

/** The path within the applet that is shown. Links to other applets carry theirs behind the applet's name. */
const shownRoute = (place: string) => routeOf(appletPlaceOf(place)?.route ?? place)

/** The place of the page that shows this path of its applet. A path may also lead to another applet. */
export function placeFor(path: string, shown: string): string {
  const route = path.startsWith('/') ? path : `/${path}`
  const other = appletPlaceOf(shown)
  return other && !appletPlaceOf(route) ? `/apps/${encodeURIComponent(other.applet)}${route}` : route
}

/** The address of the same path on the web site, where anybody can open it. Without a path, of what is shown. */
export function webAddress(applet: string, path = pagePlace()): string {
  const place = placeFor(path, pagePlace())
  const named = appletPlaceOf(place) ? place : `/apps/${encodeURIComponent(applet)}${place}`
  return new URL(named, settings.web).href
}

const appletAt = (place: string) => appletPlaceOf(place)?.applet ?? firstAppletOfPage()

let latest: object | undefined

/** Goes to a place of this applet or of another one. The applet in view stays until it is known which page shows the next. */
export async function goToApplet(place: string, options?: GoOptions): Promise<void> {
  const request = {}
  latest = request
  const from = pagePlace()
  if (appletAt(place) !== appletAt(from)) {
    const goesOn = await canGoOnTo(appletAt(place) ?? '')
    // The person has gone elsewhere meanwhile.
    if (latest !== request || pagePlace() !== from) return
    if (!goesOn) return loadPlace(place)
  }
  goToPlace(place, options)
}

/** Where in its applet the page is. That lies in the page's address, so a reload and Back keep it. */
export function hostNavigationSource(): HostNavigation {
  return {
    current: () => shownRoute(pagePlace()),
    async go(path) {
      const place = placeFor(path, pagePlace())
      if (place !== pagePlace()) await goToApplet(place, { asLeft: true })
    },
    subscribe(listener) {
      let before = pagePlace()
      return onPageStep(() => {
        const place = pagePlace()
        if (place === before) return
        before = place
        listener(shownRoute(place))
      })
    },
  }
}
