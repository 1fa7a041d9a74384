// Where a path of the app leads, as far as applets are concerned.
import type { AppletRoute } from '@quendal/applets/contract'

const APPLET_PATH = /^\/(?:apps|intelligence\/applets)\/([^/?#]+)(.*)$/s

interface AppletPlace {
  /** Its slug or id. */
  readonly applet: string
  /** A path of the applet, which may have a query. */
  readonly route: string
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    // A percent sign that begins no code stands for itself.
    return text
  }
}

/** Nothing for a path that names no applet. */
export function appletPlaceOf(path: string): AppletPlace | undefined {
  const [, applet, rest = ''] = APPLET_PATH.exec(path) ?? []
  if (applet === undefined) return undefined
  return { applet: decoded(applet), route: rest.startsWith('/') ? rest : `/${rest}` }
}

export function routeOf(written: string): AppletRoute {
  const [, path = '', query = ''] = /^([^?#]*)\??([^#]*)/.exec(written) ?? []
  return {
    path: path.split('/').filter(Boolean).map(decoded),
    params: Object.fromEntries(new URLSearchParams(query)),
  }
}

export const cannotOpen = (path: string) => `“${path}” can't open in this app.`
