/*
 * Checks how links are read back into records, which link texts count as words, and how the
 * registered host and its fallbacks behave. The host, its warning flag and the version counter
 * live in global slots that outlast a single test, so the host test needs to start with no host
 * set and no warning given yet, and it takes its host away again at the end.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { createElement } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import {
  configureEntityRefs,
  entityRefFromHref,
  entityRefRegistryVersion,
  plainLinkText,
  recordRouteFor,
  resolvedEntityRefHost,
  subscribeEntityRefRegistry,
  webAddressOf,
} from '.'

const ID = '2f1d1c5e-8f0b-4f2f-9d6a-1b2c3d4e5f60'
/**
 * Paths such as /o/x never reach this predicate; it decides only for links that carry a host of
 * their own.
 */
const read = (link: string) => entityRefFromHref(link, (host) => host === 'www.orvek.example')

// Each row gives a link, the expected token and, optionally, further properties that the result
// must contain. The type in ?t= counts only if that type's own route starts with the same /o/
// address, so "table" falls back to "record". "/content/notes-old" stays unread because a moved
// path must match whole or up to a slash.
test.for<[link: string, token: string | undefined, more?: object]>([
  [`/o/${ID}`, 'record'],
  [`/o/${ID}?t=brand_persona`, 'brand_persona'],
  [`/o/${ID}?t=table`, 'record'],
  [`/o/${ID}?t=anon_form`, 'record'],
  [`/o/${ID}?t=constructor`, 'record'],
  ['/o/orders', undefined],
  [`/detail/anything/${ID}/`, 'anything'],
  [`/data/${ID}`, 'table', { label: 'Table' }],
  [`/data/tables/${ID}`, 'table', { href: `/data/tables/${ID}` }],
  [`/code?open=${ID}`, 'code_file'],
  [`/code?line=4&folder=${ID}`, 'code_folder'],
  ['/code?open=main.ts', undefined],
  [`/content/documents/${ID}`, 'document', { href: `/docs/${ID}` }],
  [`/content/notes/${ID}`, 'note', { label: 'Note' }],
  [`/content/notes-old/${ID}`, undefined],
  [`/artifacts/${ID.toUpperCase()}`, 'artifact', { id: ID.toUpperCase() }],
  [` https://www.orvek.example/tasks/${ID}?tab=notes `, 'task', { href: `/tasks/${ID}?tab=notes` }],
  [`//www.orvek.example/tasks/${ID}`, 'task'],
  [`https://elsewhere.example/tasks/${ID}`, undefined],
  [`javascript:/tasks/${ID}`, undefined],
  [`tasks/${ID}`, undefined],
  ['https://', undefined],
  ['', undefined],
])('%s leads to %s', ([link, token, more = {}]) => {
  const found = read(link)
  expect(found?.token).toBe(token)
  if (found) expect(found).toMatchObject(more)
})

test('the address that is made of a record is read as that record', () => {
  // Makes an address for each type and reads it back. The next line pins the types that don't
  // survive the round trip, so a new route that is read as another type fails here.
  const misread = [...recordRouteFor].filter(([token, route]) => read(route(ID))?.token !== token)
  expect(misread.map(([token]) => token)).toEqual(['anon_form', 'canvas_item', 'udt_document'])
})

test('a link’s words count only when they are no address', () => {
  const words = [
    ['Order ', 5],
    'www.orvek.example',
    '/o/x',
    ['a', createElement('b', { key: 'b' })],
    [null, true],
    12,
    'https://x',
  ]
  // 'Order ' and 5 join to "Order 5", while one element among the children rejects the whole text.
  // Null and true add nothing, which leaves no text at all.
  expect(words.map(plainLinkText)).toEqual(['Order 5', undefined, undefined, undefined, undefined, '12', undefined])
})

test('a host is registered for the whole page; without one the fallbacks stand, with one warning', () => {
  const { warn } = heardConsole()
  const heard = vi.fn()
  onTestFinished(subscribeEntityRefRegistry(heard))
  // Resolves twice before a host exists, yet one warning is expected, since the first call sets
  // the flag.
  expect([resolvedEntityRefHost().configured, resolvedEntityRefHost().registry.canonical('task')]).toEqual([
    false,
    'task',
  ])
  expect(warn).toHaveLength(1)
  const before = entityRefRegistryVersion()
  // The explicit undefined for adminHref must still end in the fallback, not in a missing
  // function.
  configureEntityRefs({ hasPeek: (token) => token === 'task', adminHref: undefined })
  onTestFinished(() => configureEntityRefs(undefined))
  expect(resolvedEntityRefHost().adminHref('task', ID)).toBeUndefined()
  expect([
    resolvedEntityRefHost().hasPeek('task'),
    entityRefRegistryVersion() - before,
    heard.mock.calls.length,
  ]).toEqual([true, 1, 1])
})

test('a path of the web site is opened there', () => {
  expect(webAddressOf('/o/x')).toMatch(/^https:\/\/.+\/o\/x$/)
  expect(['//x.example/o', 'https://x.example/o'].map(webAddressOf)).toEqual(['//x.example/o', 'https://x.example/o'])
})
