/*
 * Tests the updates of the application from the feed's address to the installed version. The first
 * tests call the feed, signature and menu row functions directly; the later ones start the whole
 * updater through `startOn`, on a fake window layer with a real file as the download. There a test
 * sets the fake feed, then moves the clock or calls `check`, and reads the dialogs, log lines and
 * downloads that follow.
 */
import { hash } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { settings } from '@quendal/settings'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { createFakeLayer } from '@quendal/window-layer/fake'
import { expect, onTestFinished, test } from 'vitest'
import { newKeys } from '../../tools/releasing/keys'
import { updateFeed } from './feed'
import { testKey, UPDATE_SIGNATURE_TAG, updateRefusal } from './update-signature'
import { startUpdates, updateRow } from './updates'

/**
 * One pair for all tests here: `sign` makes the signatures and `pageKey` checks them. A further
 * `newKeys()` gives a foreign signer.
 */
const keys = newKeys()
// Longer than one chunk of the reading.
const CONTENT = 'an update '.repeat(250_000)
/**
 * The exact text that is signed: tag, version and base64 SHA-512 digest on three lines, with no
 * line end after the last. Since the version is in it, a signature made for 1.0.0 cannot vouch for
 * the same file offered as 2.0.0.
 */
const SIGNED = `${UPDATE_SIGNATURE_TAG}\n2.0.0\n${hash('sha512', CONTENT, 'base64')}`
const MISMATCH = 'its signature does not match the file'
const UNSIGNED = 'the update feed carries no signature for it'

function download(): string {
  const file = join(temporaryFolder(), 'update')
  writeFileSync(file, CONTENT)
  return file
}

test.each([
  [{}, 'linux', null, `${settings.releaseSite}/releases/company-app/linux`],
  [{ COMPANY_APP_UPDATE_FEED: '' }, 'darwin', null, `${settings.releaseSite}/releases/company-app/mac`],
  [{}, 'win32', { feed: 'https://brand.example/feed//' }, 'https://brand.example/feed/win'],
  [
    { COMPANY_APP_UPDATE_FEED: 'https://own.example/a//' },
    'aix',
    { feed: 'https://brand.example' },
    'https://own.example/a',
  ],
  [{}, 'freebsd', null, null],
] as const)('the feed with %o on %s and the brand %o', (env, system, brand, address) => {
  expect(updateFeed(env, system, brand)).toBe(address)
})

// A signature that is absent, empty or no string counts as missing. One that is there but fails
// gets the other reason, and the cut one must do so without throwing. The last three are valid
// signatures of a slightly different text.
test.each([
  ['its own', keys.sign(SIGNED), null],
  ['none', undefined, UNSIGNED],
  ['an empty one', '', UNSIGNED],
  ['a number', 7, UNSIGNED],
  ['a cut one', 'abc', MISMATCH],
  ['one of another key', newKeys().sign(SIGNED), MISMATCH],
  ['one of another version', keys.sign(SIGNED.replace('2.0.0', '1.0.0')), MISMATCH],
  ['one with a last line end', keys.sign(`${SIGNED}\n`), MISMATCH],
  ['one of the hexadecimal digest', keys.sign(`${UPDATE_SIGNATURE_TAG}\n2.0.0\n${hash('sha512', CONTENT)}`), MISMATCH],
])('a download whose signature is %s', async (_what, orvekSignature, refusal) => {
  expect(await updateRefusal(download(), { version: '2.0.0', orvekSignature }, keys.pageKey)).toBe(refusal)
})

test('another key counts only beside another feed', () => {
  expect(testKey({ COMPANY_APP_UPDATE_KEY: 'key' })).toBeUndefined()
  expect(testKey({ COMPANY_APP_UPDATE_KEY: 'key', COMPANY_APP_UPDATE_FEED: 'https://own.example' })).toBe('key')
})

// `on` being false outranks even a ready update. The percentage is rounded, so 99.6 already shows
// as 100%. The last two states take the default row.
test.each([
  [{ kind: 'ready', version: '2.0.0' }, false, ['Check for Updates…', false, false]],
  [{ kind: 'checking' }, true, ['Checking for Updates…', false, false]],
  [{ kind: 'downloading', version: '2.0.0', percent: 99.6 }, true, ['Downloading Update… 100%', false, false]],
  [{ kind: 'ready', version: '2.0.0' }, true, ['Restart to Update (2.0.0)', true, true]],
  [{ kind: 'failed', message: 'No', at: 0 }, true, ['Check for Updates…', true, false]],
  [{ kind: 'unsupported' }, true, ['Check for Updates…', true, false]],
] as const)('the row of %o, on: %s', (state, on, [label, enabled, restart]) => {
  expect(updateRow(state, on)).toEqual({ label, enabled, restart })
})

/**
 * Both are needed, since `testKey` ignores a key that comes without a feed.
 */
const OWN_FEED = { COMPANY_APP_UPDATE_FEED: 'https://own.example', COMPANY_APP_UPDATE_KEY: keys.pageKey }

/**
 * The fetch is replaced before the updater starts, so every download yields `CONTENT`. In `lines`,
 * `log` takes the info level, and `error` takes both warnings and errors.
 */
async function startOn(system: NodeJS.Platform, env: NodeJS.ProcessEnv = OWN_FEED) {
  const fake = createFakeLayer({ system, packaged: true, computer: { notifications: true } })
  onTestFinished(() => fake.dispose())
  await fake.quiet()
  const lines = { log: [] as string[], error: [] as string[] }
  const console = { log: (line: string) => lines.log.push(line), error: (line: string) => lines.error.push(line) }
  fake.updates.fetchRelease = async () => download()
  return { fake, lines, updater: startUpdates({ layer: fake.layer, env, console }, null, () => {}) }
}

test('a signed update is fetched after five seconds, announced, and installed on quit', async () => {
  const { fake, lines } = await startOn('linux')
  fake.updates.feed = { version: '2.0.0', orvekSignature: keys.sign(SIGNED) }
  // The first check is due at 5000 ms, so a feed set after the start is still in time for it.
  await fake.clock.advance(5000)
  // Polled, because the verification reads a real file, which the fake clock does not drive.
  await expect
    .poll(() => fake.notifications)
    .toEqual([{ title: 'My Orvek update ready', body: 'Quit My Orvek to use the new version.' }])
  expect(lines.log).toEqual([
    'company-app: update.background_check {}',
    'company-app: update.check_requested {"asked":false}',
    'company-app: update.ready {"version":"2.0.0"}',
  ])
  expect(readFileSync(join(fake.layer.app.dataFolder(), 'app-update.yml'), 'utf8')).toContain('company-app-updater')
  fake.layer.app.quit()
  expect({ version: fake.updates.installed?.version, dialogs: fake.dialogs }).toEqual({ version: '2.0.0', dialogs: [] })
})

// Both systems use the signature check; only on macOS does the host leave it out.
test.each(['linux', 'win32'] as const)('on %s an unsigned update is refused in words', async (system) => {
  const { fake, lines, updater } = await startOn(system)
  fake.updates.feed = { version: '2.0.0' }
  await updater.check(true)
  await fake.quiet()
  expect(fake.dialogs).toMatchObject([
    { message: 'Update refused', detail: `The update to 2.0.0 was refused: ${UNSIGNED}` },
  ])
  expect(lines.error).toEqual([`company-app: update.refused {"version":"2.0.0","reason":"${UNSIGNED}"}`])
})

// The foreign signature is refused from the release's description, before any fetch. The misfit
// shows only in the file, so it costs one download; its reason is then kept under the `sha512` of
// the feed, and the second check finds it there.
test.each([
  ['with a foreign signature', newKeys().sign(SIGNED), null, MISMATCH, 0],
  ['that is no application', keys.sign(SIGNED), 'it is no application', 'it is no application', 1],
])('a release %s is refused at every check, and fetched no more often than it has to be', async (...row) => {
  const [, orvekSignature, misfits, refusal, downloads] = row
  const { fake, updater } = await startOn('linux')
  fake.updates.feed = { version: '2.0.0', sha512: hash('sha512', CONTENT, 'base64'), orvekSignature }
  fake.updates.misfits = misfits
  await updater.check(false)
  await updater.check(true)
  expect(fake.dialogs.map(({ detail }) => detail)).toEqual([`The update to 2.0.0 was refused: ${refusal}`])
  expect(fake.updates.downloads).toBe(downloads)
})

// The signature is a good one, but with an empty environment `testKey` supplies no key for it. The
// outcome is a failure to check, not a mismatch.
test('a copy without a key trusts no signature', async () => {
  const { fake, updater } = await startOn('linux', {})
  fake.updates.feed = { version: '2.0.0', orvekSignature: keys.sign(SIGNED) }
  await updater.check(false)
  expect(updater.current).toMatchObject({ kind: 'failed', message: expect.stringContaining('could not be checked') })
})

test('a copy that opened in place of a version that failed says so once no further window can hide it', async () => {
  const { fake } = await startOn('linux', { COMPANY_APP_FAILED_VERSION: '2.0.0' })
  // The updater started with no window open, so it waits for the first to be created. It looks
  // again a turn later, when both stand there and only one is shown.
  const [home, app] = ['My Orvek', 'Orders'].map((title) => fake.layer.windows.create({ title }))
  home?.show()
  // Gives a box that came too early the time to appear before the list is found empty.
  await fake.quiet()
  await fake.quiet()
  expect(fake.dialogs).toEqual([])
  app?.show()
  await expect.poll(() => fake.dialogs).toMatchObject([{ message: 'Version 2.0.0 can’t start' }])
})

// The missing feed address becomes the host's `offReason`, and that alone makes this packaged copy
// unsupported.
test('a system without a feed has no updates', async () => {
  const { lines, updater } = await startOn('freebsd', {})
  expect({ kind: updater.current.kind, log: lines.log }).toEqual({
    kind: 'unsupported',
    log: ['company-app: update.off {"reason":"no update feed for freebsd"}'],
  })
})
