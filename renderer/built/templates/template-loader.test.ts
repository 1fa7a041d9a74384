/*
 * Tests createTemplateLoader against a table of files held in memory. loaderOf builds a loader
 * with a counting fetch over that table, so the tests see both what comes back and how many reads
 * it took.
 */
import { expect, test, vi } from 'vitest'
import { createTemplateLoader } from '.'

const FILES: Record<string, unknown> = {
  'index.json': {
    files: { home: 'home.1.json', workspace: 'w.json', 'workspace-v2': 'w2.json' },
    lineage: { workspace: 'workspace-v2' },
  },
  'home.1.json': { key: 'home', version: 3, compiled: { v: 1 } },
}

function loaderOf(files = FILES) {
  const asked = vi.fn(async (address: string) => {
    const name = address.replace('file:///pages/v1/templates/', '')
    return Object.hasOwn(files, name) ? Response.json(files[name]) : new Response('', { status: 404 })
  })
  return { loader: createTemplateLoader('file:///pages/v1/', asked), asked }
}

test('the index and each template are read once, however often pages need them', async () => {
  const { loader, asked } = loaderOf()
  // Plain objects inherit "constructor", so this key shows that the index is searched by own keys
  // only: it gives a row without content.
  const [home, again, none] = await Promise.all(['home', 'home', 'constructor'].map(loader.row))
  expect([home, again?.version, none]).toMatchObject([
    { id: 'template:home', compiled: { v: 1 } },
    3,
    { id: 'template:constructor', compiled: null },
  ])
  const newest = await loader.follower()
  expect([newest('workspace'), newest('home'), await loader.keys()]).toEqual([
    'workspace-v2',
    'home',
    ['home', 'workspace', 'workspace-v2'],
  ])
  // One read for index.json and one for home.1.json: both requests for home share a promise, and
  // follower and keys reuse the index.
  expect(asked).toHaveBeenCalledTimes(2)
})

test.for<[string, Record<string, unknown>, string]>([
  ['is missing', {}, "The page's platform file templates/index.json could not be read (404)."],
  [
    'names no files',
    { 'index.json': { files: [] } },
    "The page's platform files list (templates/index.json) names no files.",
  ],
  [
    'has no lineage',
    { 'index.json': { files: {} } },
    "The page's platform files list (templates/index.json) carries no template lineage.",
  ],
  [
    'names another template',
    { 'index.json': { files: { home: 'p.json' }, lineage: {} }, 'p.json': { key: 'portal' } },
    "The page's platform file p.json is not the template home.",
  ],
])('an index that %s is refused, and read anew next time', async ([, files, sentence]) => {
  const { loader, asked } = loaderOf(files)
  await expect(loader.row('home')).rejects.toThrow(sentence)
  // With the wrong key in p.json the good index is kept, so the count goes from 2 to 3; in the
  // other cases the index fails and it goes from 1 to 2.
  const before = asked.mock.calls.length
  await expect(loader.row('home')).rejects.toThrow(sentence)
  expect(asked.mock.calls.length).toBeGreaterThan(before)
})
