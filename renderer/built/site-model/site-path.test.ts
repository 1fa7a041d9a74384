import { expect, test } from 'vitest'
import { linkTarget } from './link-target'
import { cleanSitePath, SITE_ORIGIN, signInAddressFor } from './site-path'

test.for<[unknown, string | null]>([
  ['/', '/'],
  ['/?from=mail', '/'],
  ['/portal/messages/?show=1#top', '/portal/messages'],
  ['/a..b/.well-known', '/a..b/.well-known'],
  ['//other.example', null],
  ['/\\other.example', null],
  ['/a\nb', null],
  ['/a/../../b', null],
  ['/a/%2E%2e', null],
  ['portal', null],
  ['https://other.example/', null],
  [null, null],
  [['/'], null],
])('%j is the site path %j', ([value, path]) => {
  expect(cleanSitePath(value)).toBe(path)
})

test.for([
  ['/', '/auth/login'],
  ['/auth/signup', '/auth/login'],
  ['/portal', '/auth/login?to=portal'],
  ['/portal/a&b', '/auth/login?to=portal%2Fa%26b'],
])('%s is signed in to at %s', ([asked, address]) => {
  expect(signInAddressFor(asked as string)).toBe(address)
})

test.for<[string, ReturnType<typeof linkTarget>]>([
  ['/portal?show=1#top', { to: 'page', path: '/portal' }],
  ['?page=2', { to: 'page', path: '/' }],
  ['/portal/c/harbor/r/7?a=b', { to: 'web-site', address: `${SITE_ORIGIN}/portal/c/harbor/r/7?a=b` }],
  ['/b/northwind', { to: 'web-site', address: `${SITE_ORIGIN}/b/northwind` }],
  ['/blog', { to: 'page', path: '/blog' }],
  ['#top', null],
  ['//other.example', null],
  ['https://other.example', null],
])('a link to %s leads to %j', ([written, target]) => {
  expect(linkTarget(written)).toEqual(target)
})
