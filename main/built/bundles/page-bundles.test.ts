import { mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { FakeClock } from '@quendal/window-layer/fake'
import { folderWith } from '@quendal/window-layer/testing/stage'
import { expect, test, vi } from 'vitest'
import { sha256 } from '../sha256'
import { coreFiles, FEED, Feed, PART, type Publishing } from '../testing/feed'
import { contentOf } from '../testing/folder-content'
import { DAMAGED_FOR_MS, MANIFEST_TIMEOUT_MS, PageBundles } from './page-bundles'

// Tests may run as root, whom no permission stops.
vi.mock('node:fs', async (original) => {
  const fs = await original<typeof import('node:fs')>()
  const rmSync: typeof fs.rmSync = (path, options) => {
    if (String(path).endsWith('in-use')) throw new Error('EBUSY')
    fs.rmSync(path, options)
  }
  return { ...fs, rmSync }
})

function storeWith(core = coreFiles('core', 1), dataFolder = temporaryFolder(), feed = new Feed()) {
  const recorded: string[] = []
  const clock = new FakeClock()
  const installerFolder = folderWith(core)
  const store = new PageBundles({
    dataFolder,
    installerFolder,
    clock,
    feed: FEED,
    key: feed.keys.pageKey,
    record: (what, detail) => recorded.push(`${what}: ${detail}`),
    async fetchBytes(address) {
      const response = await feed.fetch(address)
      if (!response.ok) throw new Error('not there')
      return Buffer.from(await response.arrayBuffer())
    },
  })
  return {
    store,
    feed,
    clock,
    recorded,
    drawn: () => (store.pageDir() === installerFolder ? 'installer' : basename(store.pageDir())),
    sync: (version: string, sequence: number, how?: Publishing) =>
      feed.publish(version, sequence, how).then(() => store.sync()),
    afterUpdateTo: (version: string, sequence: number) => storeWith(coreFiles(version, sequence), dataFolder, feed),
  }
}

test('each release becomes current, the one before it stays, and everything else goes', async () => {
  const { store, sync, drawn, recorded } = storeWith()
  const heard: string[] = []
  store.onInstalled((version) => heard.push(version))
  await sync('a', 2)
  await sync('b', 3, { payload: { bundle: 'plain/b.tar' } })
  mkdirSync(join(store.root, 'c.partial'))
  for (const file of ['stray', 'c.partial/left-over.js']) writeFileSync(join(store.root, file), '')

  expect(await sync('c', 4)).toEqual({ status: 'installed', version: 'c' })
  expect(readdirSync(store.root).sort()).toEqual(['b', 'c', 'current.json'])
  expect(store.readState()).toEqual({ current: 'c', previous: 'b', sequence: 4 })
  expect(contentOf(store.pageDir())).toEqual({ ...coreFiles('c', 4), [PART]: 'part c' })
  expect({ drawn: drawn(), pageVersion: store.pageVersion(), heard, recorded }).toEqual({
    drawn: 'c',
    pageVersion: 'c',
    heard: ['a', 'b', 'c'],
    recorded: [],
  })

  const found = (version: string | null, file: string) => store.syncedFileFor(version, file)?.slice(store.root.length)
  expect({
    inAny: found(null, PART),
    inTheLastButOne: found('b', PART),
    inOneThatIsGone: found('a', PART),
    outside: found('b', '../current.json'),
  }).toEqual({ inAny: `/c/${PART}`, inTheLastButOne: `/b/${PART}`, inOneThatIsGone: undefined, outside: undefined })
})

test('a damaged bundle is passed over for the one before it, and that for the core', async () => {
  const { store, sync, drawn } = storeWith()
  await sync('a', 2)
  await sync('b', 3)
  rmSync(join(store.root, 'b/index.html'))
  expect(drawn()).toBe('a')
  rmSync(join(store.root, 'a/index.html'))
  expect(drawn()).toBe('installer')
  writeFileSync(join(store.root, 'current.json'), '{"current":"../..","previous":7,"sequence":1.5}')
  expect(store.readState()).toEqual({ current: null, previous: null, sequence: 0 })
})

test('a bundle that has lost any of its files is passed over, and fetched anew', async () => {
  const { store, feed, sync, drawn } = storeWith()
  await sync('a', 2)
  await sync('b', 3)
  feed.requests.length = 0
  rmSync(join(store.root, 'b', PART))
  expect({ drawn: drawn(), hasLostFiles: store.hasLostFiles(join(store.root, 'b')) }).toEqual({
    drawn: 'a',
    hasLostFiles: true,
  })
  expect([await store.sync(), await store.sync()]).toEqual([
    { status: 'installed', version: 'b' },
    { status: 'current', version: 'b' },
  ])
  expect({ drawn: drawn(), state: store.readState(), requests: feed.requests }).toEqual({
    drawn: 'b',
    state: { current: 'b', previous: 'a', sequence: 3 },
    requests: ['manifest.json', 'b.tar.gz', 'manifest.json'],
  })
})

const older = (version: string, sequence: number, floor: number) => ({
  status: 'refused',
  reason: `the page ${version} (${sequence}) is older than the page in use (${floor})`,
})

test.for([
  ['the one in use', 'a', 5, 1, { status: 'current', version: 'a' }],
  ['the core, which a newer one has replaced', 'core', 1, 1, older('core', 1, 5)],
  ['the same sequence under a new name', 'b', 5, 1, older('b', 5, 5)],
  ['one for a newer bridge', 'b', 6, 2, { status: 'newer-bridge', version: 'b' }],
] as const)('%s costs only the manifest', async ([, version, sequence, bridge, result]) => {
  const { feed, sync } = storeWith()
  await sync('a', 5)
  feed.requests.length = 0
  expect(await sync(version, sequence, { payload: { bridge } })).toEqual(result)
  expect(feed.requests).toEqual(['manifest.json'])
})

const FILES = { 'index.html': 'page', 'app.js': 'code' }
const LISTED = { 'index.html': sha256('page'), 'app.js': sha256('code') }
const NOISE = Buffer.from('no archive')
const unpacking = (why: string) => `the bundle for b could not be unpacked: Error: ${why}`
const notSigned = `the bundle for b is not the signed one (sha256 ${sha256(NOISE).slice(0, 12)}, 10 bytes)`

test.for<[Publishing, string]>([
  [{ payload: { version: '..' } }, 'the manifest names no valid version'],
  [{ bytes: NOISE, payload: { sha256: sha256('other') } }, notSigned],
  [{ bytes: NOISE, payload: { size: 9 } }, notSigned],
  [{ bytes: NOISE }, unpacking('incorrect header check')],
  [{ files: { 'app.js': 'code' } }, unpacking('the bundle has no index.html')],
  [{ files: { ...FILES, 'app.js': 'forged' }, payload: { files: LISTED } }, unpacking('app.js is not the signed file')],
  [{ files: { 'index.html': 'page' }, payload: { files: LISTED } }, unpacking('app.js is not the signed file')],
  [
    { files: { ...FILES, constructor: '' }, payload: { files: LISTED } },
    unpacking('constructor is not in the signed list'),
  ],
  [
    { files: { ...FILES, '../a/index.html': '' }, payload: { files: LISTED } },
    unpacking('the bundle names a path outside its folder: ../a/index.html'),
  ],
])('a refusal is recorded and changes nothing (%#)', async ([how, reason]) => {
  const { store, sync, recorded } = storeWith()
  await sync('a', 2)
  const before = contentOf(store.root)
  expect(await sync('b', 3, how)).toEqual({ status: 'refused', reason })
  expect({ content: contentOf(store.root), recorded }).toEqual({
    content: before,
    recorded: [`page bundle refused: ${reason}`],
  })
})

test.each([
  ['is not the signed one', { bytes: NOISE, payload: { sha256: sha256('whole') } }],
  ['cannot be unpacked', { files: { 'app.js': 'code' } }],
])('a bundle that %s is fetched once a day, and its mended release at once', async (_what, damage) => {
  const { store, feed, clock, sync } = storeWith()
  const first = await sync('b', 3, damage)
  expect([await store.sync(), await store.sync({ forParts: true })]).toEqual([first, first])
  const fetched = () => feed.requests.filter((name) => name === 'b.tar.gz').length
  expect(fetched()).toBe(1)
  await clock.advance(DAMAGED_FOR_MS)
  await store.sync()
  expect(fetched()).toBe(2)
  expect(await sync('b', 3)).toEqual({ status: 'installed', version: 'b' })
})

test('a feed that hangs ends the sync of all who joined it, and the next one asks afresh', async () => {
  const { store, feed, clock, recorded } = storeWith()
  await feed.publish('a', 2)
  const letGo = feed.hold()
  const both = Promise.all([store.sync(), store.sync()])
  await clock.advance(MANIFEST_TIMEOUT_MS)
  const reason = `the page manifest could not be read: Error: ${FEED} did not answer within 30 s`
  expect({ both: await both, requests: feed.requests }).toEqual({
    both: Array(2).fill({ status: 'unreachable', reason }),
    requests: ['manifest.json'],
  })

  letGo()
  feed.served.delete('a.tar.gz')
  expect(await store.sync()).toEqual({
    status: 'unreachable',
    reason: 'the page bundle could not be downloaded: Error: not there',
  })
  expect({ recorded, timers: clock.pendingTimers }).toEqual({ recorded: [], timers: 0 })
})

test('an update of the application with newer pages is drawn, and its own release is current', async () => {
  const before = storeWith()
  await before.sync('a', 2)
  await before.sync('b', 3)
  const { sync, drawn } = before.afterUpdateTo('new-core', 5)
  expect(drawn()).toBe('installer')
  expect(await sync('new-core', 5)).toEqual({ status: 'current', version: 'new-core' })
  expect(await sync('b', 3)).toEqual(older('b', 3, 5))
  await sync('c', 6)
  expect(drawn()).toBe('c')
  rmSync(join(before.store.root, 'c/index.html'))
  expect(drawn()).toBe('installer')
})

test("a sync for parts installs the core's own release, also when it joined an ordinary one, and no other of its sequence", async () => {
  const { store, feed, drawn } = storeWith()
  await feed.publish('twin', 1)
  expect(await store.sync({ forParts: true })).toEqual(older('twin', 1, 1))

  await feed.publish('core', 1)
  const results = await Promise.all([store.sync(), store.sync({ forParts: true }), store.sync({ forParts: true })])
  expect(results.map(({ status }) => status)).toEqual(['current', 'installed', 'installed'])
  expect({ drawn: drawn(), sync: await store.sync({ forParts: true }) }).toEqual({
    drawn: 'core',
    sync: { status: 'current', version: 'core' },
  })
  expect(feed.requests.filter((name) => name !== 'manifest.json')).toEqual(['core.tar.gz'])
})

test('what cannot be cleaned up is told, and keeps neither the release nor the rest of the clean-up back', async () => {
  const { store, sync, recorded } = storeWith()
  for (const folder of ['in-use', 'old']) mkdirSync(join(store.root, folder), { recursive: true })
  expect(await sync('a', 2)).toEqual({ status: 'installed', version: 'a' })
  expect({ files: readdirSync(store.root).sort(), recorded }).toEqual({
    files: ['a', 'current.json', 'in-use'],
    recorded: ['old pages not removed: Error: EBUSY'],
  })
})
