/*
 * Tests how saved paths and copy notices behave with a working, a full and an unreadable browser
 * storage, and with a host that takes them over. A map stands in for localStorage, and `isFull`
 * makes its writes throw. The page state and the host record outlive a single test, so the hooks
 * around each test put both back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { loadJsonPathBookmarks, saveJsonPathBookmarks } from './bookmarks'
import { copyFromJsonViewer, type JsonPathBookmark, jsonViewerHost, jsonViewerPage, notifyJsonCopy } from './host'

const KEY = 'orvek:client:json-path-bookmarks'
const OLD_KEY = 'json_path_bookmarks'

/**
 * The name serves as id, key and path, so a list can be told apart by one letter.
 */
const bookmark = (name: string): JsonPathBookmark => ({
  id: name,
  name,
  path: `data["${name}"]`,
  segments: [{ type: 'key', value: name }],
  description: '',
  createdAt: 1,
})

let stored: Map<string, string>
let isFull: boolean

beforeEach(() => {
  stored = new Map()
  isFull = false
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem(key: string, text: string) {
      if (isFull) throw new Error('Full')
      stored.set(key, text)
    },
    removeItem: (key: string) => stored.delete(key),
  })
  // Without this a list kept in the page by one test would be loaded by the next.
  Object.assign(jsonViewerPage(), { pageBookmarks: [], isStorageBehind: false })
})

afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  const host = jsonViewerHost()
  // The fields are deleted from the record itself, because `jsonViewerHost` hands out the same
  // object each time.
  for (const name of Object.keys(host)) Reflect.deleteProperty(host, name)
})

test('saved paths are kept by the browser, and the older key is moved once', () => {
  const text = JSON.stringify([bookmark('a')])
  stored.set(OLD_KEY, text)
  // The move to the new key can't be written now, yet the list has to load from the old key, which
  // must survive for the next try.
  isFull = true
  expect(loadJsonPathBookmarks()).toEqual([bookmark('a')])
  isFull = false
  expect(loadJsonPathBookmarks()).toEqual([bookmark('a')])
  expect([...stored]).toEqual([[KEY, text]])
})

// A value that is no list gives an empty one, and entries without a name or path are dropped. In
// the last case the entry stays, but loses its numeric id and its object description.
test.for([
  ['{"a": 1}', []],
  ['[1, null, {"name": "x"}, {"name": "a", "path": "data"}]', [{ name: 'a', path: 'data' }]],
  [
    '[{"id": 1, "name": "a", "path": "data", "description": {"x": 1}, "createdAt": 1}]',
    [{ name: 'a', path: 'data', createdAt: 1 }],
  ],
])('%s is read as %j', ([text, list]) => {
  stored.set(KEY, text as string)
  expect(loadJsonPathBookmarks()).toEqual(list)
})

test('what the browser can’t store stays in the page, and so does what it can’t tell', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  saveJsonPathBookmarks([bookmark('a')])
  isFull = true
  saveJsonPathBookmarks([bookmark('b')])
  // The storage still holds `a`, but the last save failed, so the page's own `b` is newer and
  // wins.
  expect(loadJsonPathBookmarks()).toEqual([bookmark('b')])
  isFull = false
  saveJsonPathBookmarks([bookmark('c')])
  stored.set(KEY, JSON.stringify([bookmark('d')]))
  // Once a save has worked the storage leads again, so `d`, written there by somebody else, is
  // read instead of the page's `c`.
  expect(loadJsonPathBookmarks()).toEqual([bookmark('d')])
  stored.set(KEY, '[')
  // A lone bracket can't be parsed, so the last list saved from this page is used.
  expect(loadJsonPathBookmarks()).toEqual([bookmark('c')])
  expect(warn.mock.calls.map(([message]) => message)).toEqual([
    '[json-viewer] the saved paths could not be kept in this browser',
    '[json-viewer] the saved paths could not be read from this browser',
  ])
})

test('a host keeps the paths itself, and hears of copies', async () => {
  const save = vi.fn()
  const copyNotify = vi.fn()
  Object.assign(jsonViewerHost(), { bookmarks: { load: () => [bookmark('h')], save }, copyNotify })
  saveJsonPathBookmarks([])
  notifyJsonCopy('Copied')
  // One call with one argument, the empty list, and nothing written to the browser.
  expect([loadJsonPathBookmarks(), save.mock.calls, stored.size]).toEqual([[bookmark('h')], [[[]]], 0])
  vi.stubGlobal('navigator', { clipboard: { writeText: async () => {} } })
  await copyFromJsonViewer('x', 'Path copied')
  expect(copyNotify.mock.calls).toEqual([
    ['Copied', 'success'],
    ['Path copied', 'success'],
  ])
})
