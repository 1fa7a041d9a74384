/*
 * Runs real buses alone, nested, and behind the person and organization wrappers. Storage is a map
 * in memory, so building a second bus over it plays a reload. Warnings are silenced and counted,
 * since several tests turn on how often one is given.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nestPageBus } from './nested-page-bus'
import { createPageBus } from './page-bus'
import { pageValuesOf, tabValuesOf } from './page-values'

const warned = vi.spyOn(console, 'warn')
beforeEach(() => void warned.mockImplementation(() => {}))
// The reset also drops the recorded calls, so each test counts its warnings from zero.
afterEach(() => void warned.mockReset())

test('a value also stands for the whole page, and is told only when it has changed', () => {
  const bus = createPageBus()
  const heard: string[] = []
  bus.listen((scope, name) => void heard.push(`${scope}/${name}`))
  bus.publish('list', 'row', { id: 1 })
  // A new object with the same JSON is no change, so neither scope is told again.
  bus.publish('list', 'row', { id: 1 })
  bus.publish('list', '__scroll', 3)
  // Removing a value that was never there changes nothing and stays silent.
  bus.publish('list', 'gone', null)
  expect(heard).toEqual(['list/row', 'page/row', 'list/__scroll'])
  expect([bus.read('page', 'row'), bus.read('page', '__scroll')]).toEqual([{ id: 1 }, undefined])
  // Null removes the value from both scopes that the publish had filled. Only the private scroll
  // value, which never reached the page scope, remains.
  bus.publish('list', 'row', null)
  expect(bus.entries()).toEqual([['list', '__scroll', 3]])
})

test('a listener that throws stops nobody, and a storm is told once', () => {
  const bus = createPageBus()
  const failed = vi.spyOn(console, 'error').mockImplementation(() => {})
  bus.subscribe('page', 'row', () => {
    throw new Error('no')
  })
  const heard = vi.fn()
  bus.subscribe('page', 'row', heard)
  // Each number differs from the one before, so all 200 are changes. The 61st within the second
  // trips the guard, which then stays muted.
  for (let row = 0; row < 200; row++) bus.publish('page', 'row', row)
  expect([heard.mock.calls.length, failed.mock.calls.length]).toEqual([200, 200])
  expect(warned.mock.calls).toEqual([[expect.stringContaining('"page/row" changed more than 60 times in a second')]])
  failed.mockRestore()
})

test('a tab keeps its values for a reload, but not for the next person, nor for applets of another organization', () => {
  const kept = new Map<string, string>()
  const storage = {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => void kept.set(key, value),
    removeItem: (key: string) => void kept.delete(key),
  }
  const valuesOf = (person: string, organization = 'northwind') =>
    pageValuesOf(createPageBus(tabValuesOf(person, storage)), () => organization)
  // The name is stored inside a longer key, behind the scope and `northwind/`, so it never becomes
  // a bare `__proto__` property.
  valuesOf('ada').publish('__proto__', 'hers')
  // Ada's second bus loads what the first one saved. For `harbor` the same storage is searched
  // under another prefix, and Ben has a storage key of his own.
  const read = [valuesOf('ada'), valuesOf('ada', 'harbor'), valuesOf('ben')].map((values) => values.read('__proto__'))
  expect(read).toEqual(['hers', undefined, undefined])

  // A loaded value that is no record leaves the bus empty. Both publishes fail to save, but the
  // bus warns only the first time.
  const full = createPageBus({ load: () => 'nonsense', save: () => false })
  for (const row of [1, 2]) full.publish('page', 'row', row)
  expect(warned.mock.calls).toEqual([["[page bus] this tab could not keep the page's values for a reload"]])
})

test('a page inside another one shares the values of the whole page, and no other', () => {
  const [outer, inner] = [createPageBus(), createPageBus()]
  outer.publish('page', 'row', 'outer')
  inner.publish('page', 'row', 'inner')
  inner.publish('page', 'file', 'f1')
  const bus = nestPageBus(outer, inner)
  expect([bus.read('page', 'row'), outer.read('page', 'file')]).toEqual(['outer', 'f1'])
  const heard = vi.fn()
  const leave = bus.listen(heard)
  bus.publish('list', 'row', 'new')
  expect(heard.mock.calls).toEqual([
    ['list', 'row'],
    ['page', 'row'],
  ])
  expect([outer.read('page', 'row'), outer.read('list', 'row')]).toEqual(['new', undefined])
  // `row` precedes `file` because overwriting a map entry keeps its place.
  expect(bus.entries()).toEqual([
    ['list', 'row', 'new'],
    ['page', 'row', 'new'],
    ['page', 'file', 'f1'],
  ])
  leave()

  const told = vi.fn()
  const values = pageValuesOf(bus, () => 'northwind')
  values.subscribe(told)
  // The bus holds this as `northwind/row`, and the listener gets the name with that prefix cut
  // off. The private `__own` below stays in `list`, so it is not told.
  values.publish('row', 'r2')
  bus.publish('list', '__own', 1)
  expect([told.mock.calls, values.read('row')]).toEqual([[['row']], 'r2'])
})
