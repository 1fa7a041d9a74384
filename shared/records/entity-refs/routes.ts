import { escapeRegExp } from '@quendal/kit/format'
import { RECORD_TYPE_TOKENS } from '../record-types'
import { DETAIL_PAGES, OWN_PAGES, TYPED_OWN_LINKS } from './route-table'

export type RecordRoute = (id: string) => string

const UUID = '([\\da-f]{8}(?:-[\\da-f]{4}){3}-[\\da-f]{12})'

const wordsOf = (text: string) => text.trim().split(/\s+/)

/** Where the web site shows records of each type; "{id}" stands for the record's id. */
export const RECORD_ROUTES: ReadonlyMap<string, string> = new Map([
  ...wordsOf(DETAIL_PAGES).map((token) => [token, `/more/showcases/detail/${token}/{id}`] as const),
  ...wordsOf(TYPED_OWN_LINKS).map((token) => [token, `/o/{id}?t=${token}`] as const),
  ...Object.entries(OWN_PAGES),
])

const routeOf =
  (template: string): RecordRoute =>
  (id) =>
    // As a function, since an id could hold a "$".
    template.replace('{id}', () => encodeURIComponent(id.trim()))

/** Where the web site shows a record, by its type. */
export const recordRouteFor: ReadonlyMap<string, RecordRoute> = new Map(
  RECORD_TYPE_TOKENS.flatMap((token) => {
    const template = RECORD_ROUTES.get(token)
    return template ? [[token, routeOf(template)] as const] : []
  }),
)

/** Short addresses that are only read, never made. */
const APP_RECORD_ROUTES = [
  { token: 'record', label: 'Capture sheet', template: '/capture/{id}' },
  { token: 'anon_form', label: 'Form', template: '/f/{id}' },
  { token: 'table', label: 'Table', template: '/data/{id}' },
  { token: 'note', label: 'Note', template: '/notes/{id}' },
]

interface RouteMatcher {
  readonly token: string
  readonly path: RegExp
  readonly weight: number
  /** The query parameter that carries the id, where the path doesn't. */
  readonly param?: string
  readonly label?: string
}

/** Addresses that are read by a rule of their own. */
const READ_BY_RULE = /^\/(?:detail|more\/showcases\/detail|o)\//
const QUERY_WEIGHT = 1000
const ROUTE_ID_PLACEHOLDER = '__WEB_DOOR_ID__'

function compileRouteMatcher(token: string, address: string, label?: string): RouteMatcher | undefined {
  const [path = '', ...queries] = address.split('?')
  const query = queries.join('?')
  if (!address.includes(ROUTE_ID_PLACEHOLDER) || READ_BY_RULE.test(path)) return undefined
  const hasIdInPath = path.includes(ROUTE_ID_PLACEHOLDER)
  const param = hasIdInPath ? undefined : new RegExp(`^([^=&]+)=${ROUTE_ID_PLACEHOLDER}$`).exec(query)?.[1]
  if (!hasIdInPath && !param) return undefined
  return {
    token,
    path: new RegExp(`^${path.split(ROUTE_ID_PLACEHOLDER).map(escapeRegExp).join(UUID)}/?$`, 'i'),
    weight: path.replace(ROUTE_ID_PLACEHOLDER, '').length + (param ? QUERY_WEIGHT : 0),
    ...(param && { param }),
    ...(label && { label }),
  }
}

let matchers: readonly RouteMatcher[] | undefined

/** The most particular address first. */
export function routeMatchers(): readonly RouteMatcher[] {
  matchers ??= [
    ...APP_RECORD_ROUTES.map(({ token, label, template }) =>
      compileRouteMatcher(token, template.replace('{id}', ROUTE_ID_PLACEHOLDER), label),
    ),
    ...[...recordRouteFor].map(([token, route]) => compileRouteMatcher(token, route(ROUTE_ID_PLACEHOLDER))),
  ]
    .filter((matcher) => matcher !== undefined)
    .sort((one, other) => other.weight - one.weight)
  return matchers
}
