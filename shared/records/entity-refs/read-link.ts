import { isUuid } from '@quendal/kit/format'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import type { ReactNode } from 'react'
import { recordRouteFor, routeMatchers } from './routes'

/** A record that a link leads to. */
export interface EntityRef {
  readonly token: string
  readonly id: string
  /** The link's path and query, as the web site has them today. */
  readonly href: string
  readonly label?: string
}

const OWN_ORIGIN = 'http://own.invalid'
const OWN_LINK = /^\/o\/([^/]+)\/?$/i
const DETAIL_LINK = /^\/(?:more\/showcases\/)?detail\/(\w+)\/([^/]+)\/?$/i

/** Where pages have moved to. */
const ROUTE_ALIASES: readonly (readonly [from: string, to: string])[] = [
  ['/content/documents', '/docs'],
  ['/content/workbooks', '/sheets'],
  ['/content/notes', '/notes'],
  ['/content/slides', '/slides'],
  ['/content/visual-maps', '/visual-maps'],
  ['/content/quillery', '/quillery'],
  ['/data/forms', '/forms'],
  ['/publish/artifacts', '/artifacts'],
]

function movedPath(path: string): string {
  const moved = ROUTE_ALIASES.find(([from]) => path === from || path.startsWith(`${from}/`))
  return moved ? moved[1] + path.slice(moved[0].length) : path
}

function ownAddress(link: string, isOwnHost: (host: string) => boolean): URL | undefined {
  const isPath = link.startsWith('/') && !link.startsWith('//')
  const url = nullIfThrown(
    () => new URL(link.startsWith('//') ? `https:${link}` : link, isPath ? OWN_ORIGIN : undefined),
  )
  if (!url) return undefined
  return isPath || (/^https?:$/.test(url.protocol) && isOwnHost(url.hostname)) ? url : undefined
}

/** The record type in an address such as `/o/<id>?t=<type>`, where the web site names that type so; else "record". */
function typeOfOwnLink(id: string, type: string | null): string {
  const route = type ? recordRouteFor.get(type) : undefined
  return type && route?.(id).startsWith(`/o/${id}?t=${type}`) ? type : 'record'
}

/** The record that a link leads to; nothing for a link to anything else. It never fails. */
export function entityRefFromHref(link: string, isOwnHost: (host: string) => boolean): EntityRef | undefined {
  const trimmed = link.trim()
  const url = trimmed ? ownAddress(trimmed, isOwnHost) : undefined
  if (!url) return undefined
  const path = movedPath(url.pathname)
  const href = path + url.search

  const [, ownId = ''] = OWN_LINK.exec(path) ?? []
  if (isUuid(ownId)) return { token: typeOfOwnLink(ownId, url.searchParams.get('t')), id: ownId, href }
  const [, token = '', detailId = ''] = DETAIL_LINK.exec(path) ?? []
  if (isUuid(detailId)) return { token, id: detailId, href }

  for (const matcher of routeMatchers()) {
    const [isHit, idInPath] = matcher.path.exec(path) ?? []
    const id = matcher.param ? url.searchParams.get(matcher.param) : idInPath
    if (isHit !== undefined && isUuid(id)) {
      return { token: matcher.token, id, href, ...(matcher.label && { label: matcher.label }) }
    }
  }
  return undefined
}

const LIKE_AN_ADDRESS = /^(?:https?:\/\/|\/|www\.)/i

/** The words of a link, when they are words and not its address once more. */
export function plainLinkText(children: ReactNode): string | undefined {
  const pieces: string[] = []
  function collect(child: ReactNode): boolean {
    if (child == null || typeof child === 'boolean') return true
    if (Array.isArray(child)) return child.every(collect)
    if (typeof child !== 'string' && typeof child !== 'number') return false
    pieces.push(String(child))
    return true
  }
  const text = collect(children) ? pieces.join('').trim() : ''
  return text && !LIKE_AN_ADDRESS.test(text) ? text : undefined
}
