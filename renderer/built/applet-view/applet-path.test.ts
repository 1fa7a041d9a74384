import { expect, test } from 'vitest'
import { appletPlaceOf, routeOf } from './applet-path'
import { placeFor } from './navigation'

test.for([
  ['/apps/order-desk', { applet: 'order-desk', route: '/' }],
  ['/apps/order-desk/orders/7?tab=notes', { applet: 'order-desk', route: '/orders/7?tab=notes' }],
  ['/intelligence/applets/caf%C3%A9', { applet: 'café', route: '/' }],
  ['/apps/50%', { applet: '50%', route: '/' }],
  ['/apps?sort=name', undefined],
  ['/portal/receipt-guide', undefined],
] as const)('%s names %j', ([path, place]) => expect(appletPlaceOf(path)).toEqual(place))

test.for([
  ['/orders/caf%C3%A9%2F7/?tab=notes#top', { path: ['orders', 'café/7'], params: { tab: 'notes' } }],
  ['/', { path: [], params: {} }],
] as const)('%s leads to %j', ([written, route]) => expect(routeOf(written)).toEqual(route))

test.for([
  ['orders/7', '/', '/orders/7'],
  ['/orders/7', '/apps/field notes/new', '/apps/field%20notes/orders/7'],
  ['/apps/handbook', '/apps/field-notes/new', '/apps/handbook'],
] as const)('to %s from %s: %s', ([path, shown, place]) => expect(placeFor(path, shown)).toBe(place))
