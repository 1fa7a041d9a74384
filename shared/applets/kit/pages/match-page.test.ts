import { expect, test } from 'vitest'
import type { AppletPage } from '../../contract'
import { matchPage, topPageOver, topPagesOf } from './match-page'

const pageAt = (path: string, parent?: string): AppletPage => ({ path, title: '', file: `${path}.tsx`, parent })

const PAGES = [
  pageAt('/orders'),
  pageAt('/orders/:id', '/orders'),
  pageAt('/orders/new', '/orders'),
  pageAt('/:team/people/:person'),
  pageAt('/lost', '/nowhere'),
  pageAt('/a', '/b'),
  pageAt('/b', '/a'),
]

test.for<[path: string, page: string | undefined, params?: object]>([
  ['orders', '/orders', {}],
  ['orders/new', '/orders/new', {}],
  ['orders/constructor', '/orders/:id', { id: 'constructor' }],
  ['north/people/ada', '/:team/people/:person', { team: 'north', person: 'ada' }],
  ['orders/new/again', undefined],
  ['', undefined],
])('%s leads to %s', ([path, page, params]) => {
  const found = matchPage(PAGES, path.split('/').filter(Boolean))
  expect([found?.page.path, found?.params]).toEqual([page, params])
})

test('the navigation offers pages of their own, and shows under which of them a page lies', () => {
  expect(topPagesOf(PAGES).map(({ path }) => path)).toEqual(['/orders'])
  expect(PAGES.map((page) => topPageOver(PAGES, page).path)).toEqual([
    ...['/orders', '/orders', '/orders', '/:team/people/:person', '/lost'],
    ...['/b', '/a'],
  ])
})
