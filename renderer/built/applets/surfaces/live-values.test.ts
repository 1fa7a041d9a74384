import { expect, test, vi } from 'vitest'
import { createLiveValues, type LiveSnapshot } from './live-values'
import { surfaceManifests } from './manifests'
import { readLiveValue } from './read-live-value'

const screen: LiveSnapshot = {
  surfaceName: 'applets/desk',
  title: 'Orders',
  identity: { customer: { id: 7 }, order: { name: 'O-1' }, both: 'fact' },
  selection: { row: 'r1' },
  sections: [
    { id: 'notes', title: 'Notes', value: 'Call her' },
    { id: 'both', title: 'Both', value: 'section' },
  ],
}

test('the latest screen speaks for the page, with what its parts add', () => {
  const live = createLiveValues()
  expect([live.has(), live.read(), live.outline()]).toEqual([false, null, null])
  live.publish(() => screen)
  const leave = live.publish(() => ({ surfaceName: 'other' }))
  expect([live.readFor('applets/desk'), live.readFor('other')]).toMatchObject([null, { surfaceName: 'other' }])
  const heard = vi.fn()
  live.subscribe(heard)
  const before = live.version()
  leave()
  leave()
  expect([heard.mock.calls.length, live.version()]).toEqual([1, before + 1])

  const load = () => 'all'
  const identity = { customer: { name: 'Ada' }, order: { name: 'O-2' } }
  live.contribute('list', () => ({ identity, sections: [{ id: 'rows', title: 'Rows', load }] }))
  const snapshot = live.readFor('applets/desk')
  const read = (name: string) => snapshot && readLiveValue(snapshot, name)
  expect(['customer', 'order', 'row', 'notes', 'both', 'title', 'constructor', 'on-demand'].map(read)).toEqual([
    { name: 'Ada' },
    { name: 'O-1' },
    'r1',
    'Call her',
    'fact',
    'Orders',
    undefined,
    [{ id: 'rows', title: 'Rows', role: undefined }],
  ])
  expect(live.outline()).toMatchObject({ title: 'Orders', loadable: [{ id: 'rows', title: 'Rows' }] })

  live.contribute('board', () => [{ id: 'notes', title: 'Mine' }])
  expect(() => live.read()).toThrow('[live values] section "notes" is claimed by both "page" and "board"')
})

test('a page without manifests says so once', () => {
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect([surfaceManifests().of('a'), surfaceManifests().of('b')]).toEqual([undefined, undefined])
  expect(warned).toHaveBeenCalledOnce()
})
