/*
 * Drives the whole updater through a rig with a fake engine and a clock that the tests move by
 * hand, then compares what was shown, logged, told and installed. The groups follow an update's
 * life: checking, downloading, being ready, and being held up by quiet or by live runs. Many tests
 * keep a download, a verdict or the person's answer pending, and call settle to let the updater go
 * as far as it can before they look. Expected lists are mostly compared whole, so an extra state
 * or message box fails a test too.
 */
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { describe, expect, test } from 'vitest'
import { compareVersions } from '.'
import { HALF_HOUR_MS, startUpdater } from './testing/updater-rig'

const UP_TO_DATE = { type: 'info', message: 'Notes is up to date', detail: 'Version 1.0.0' }
const refusalOf = (version: string, why: string) => ({
  type: 'warning',
  message: 'Update refused',
  detail: `The update to ${version} was refused: ${why}`,
})

// The missing third part of 1.2 counts as 0. In 2026.1008.2255 the second part decides, 1008 below
// 1009, and the last is not looked at. "10a" is not all digits, so it compares as text, where it
// comes before "9".
test.each([
  ['1.10', '1.9', 1],
  ['1.2', '1.2.0', 0],
  ['2026.1008.2255', '2026.1009.324', -1],
  ['1.beta', '1.alpha', 1],
  ['1.10a', '1.9', -1],
])('compareVersions(%s, %s) is %i', (a, b, order) => {
  expect(compareVersions(a, b)).toBe(order)
})

describe('checking', () => {
  test.each([
    [{ isPackaged: false }, []],
    [{ offReason: 'no feed' }, ['update.off']],
  ])('with %o nothing runs, is written or is said', async (host, logged) => {
    // The rig has already started the updater here, so the empty folder below also shows that the
    // start wrote no configuration.
    const { updater, engine, clock, folder, boxes, events } = startUpdater(host)
    await updater.check(true)
    expect([updater.current, engine.checks, clock.pendingTimers]).toEqual([{ kind: 'unsupported' }, 0, 0])
    // A copy that is not packaged logs no reason for being off; a packaged one without a feed
    // does. The request itself is logged in both cases, before the updater looks whether it is on.
    expect([readdirSync(folder), boxes, events]).toEqual([[], [], [...logged, 'update.check_requested']])
  })

  test('background checks come at the first delay and then by the interval, say nothing, and end with dispose', async () => {
    let settings = { checkEveryMs: HALF_HOUR_MS, autoCheck: true }
    const { updater, engine, clock, boxes } = startUpdater({ settings: () => settings })
    // The count is read after the clock has moved, so each number is the total of checks so far.
    const checksAfter = (ms: number) => clock.advance(ms).then(() => engine.checks)
    // The first check comes at exactly 15 seconds: none at 14,999 ms, one a millisecond later.
    expect([await checksAfter(14_999), await checksAfter(1)]).toEqual([0, 1])
    // The next check is already scheduled by now, so the new interval counts from that check on.
    settings = { checkEveryMs: 1000, autoCheck: true }
    // 15,000 + (half an hour - 15,001) + 1 is half an hour since the start, so the second check is
    // timed from the start and not from the first check. The third follows after the new 1000 ms.
    expect([await checksAfter(HALF_HOUR_MS - 15_001), await checksAfter(1), await checksAfter(1000)]).toEqual([1, 2, 3])
    expect([updater.current, boxes]).toEqual([{ kind: 'current', checkedAt: clock.now() }, []])
    // Settings are read again when a check falls due, so switching background checks off needs no
    // restart.
    settings = { checkEveryMs: 1000, autoCheck: false }
    expect(await checksAfter(5000)).toBe(3)
    updater.dispose()
    expect([clock.pendingTimers, engine.listenerCount()]).toEqual([0, 0])
  })

  test('without an interval only the first check is scheduled', async () => {
    const { engine, clock, events } = startUpdater({ settings: () => ({}) })
    await clock.advance(10 * HALF_HOUR_MS)
    expect([engine.checks, engine.installOnQuit, events[0]]).toEqual([1, false, 'update.check_interval_unset'])
  })

  test('a version that the system has installed meanwhile is offered as one to restart into', async () => {
    const { updater, engine, notified } = startUpdater()
    // The last argument says whether the restart is urgent. Here it is not, so the version is
    // offered and nobody is asked.
    engine.emit('replaced', '2.0.0', false)
    expect([updater.current, notified]).toEqual([{ kind: 'ready', version: '2.0.0' }, ['2.0.0']])
  })

  test('a copy that has lost its files asks at once whether it may restart', async () => {
    const asked: string[] = []
    // push returns the new length, so the first question gets a no (1 > 1) and the second a yes (2
    // > 1).
    const { engine, find, settle } = startUpdater({ mayRestart: async (version) => asked.push(version) > 1 })
    await find('2.0.0')
    const installed = async () => {
      // 1.0.0 is below the ready 2.0.0, so it does not take its place: the question names 1.0.0,
      // but the restart installs 2.0.0.
      engine.emit('replaced', '1.0.0', true)
      await settle()
      return engine.installed?.version
    }
    expect([await installed(), await installed(), asked]).toEqual([undefined, '2.0.0', ['1.0.0', '1.0.0']])
  })

  test('a person who asks during a check gets that check’s answer, once', async () => {
    const { updater, engine, boxes } = startUpdater()
    // The second call finds the round still at its checking step and marks it as asked, instead of
    // starting another.
    await Promise.all([updater.check(false), updater.check(true)])
    expect([engine.checks, boxes]).toEqual([1, [UP_TO_DATE]])
    // Being asked belongs to one round, so a later background check is silent again.
    await updater.check(false)
    expect(boxes).toHaveLength(1)
  })

  test.each([
    ['getaddrinfo ENOTFOUND feed.example', "Couldn't reach the update server"],
    ['net::ERR_TIMED_OUT', "Couldn't reach the update server"],
    ['Code Signature is not valid', "The update's signature didn't check out"],
    ['the feed answered 404', 'The update check failed'],
  ])('the error "%s" is said as "%s"', async (error, words) => {
    const { updater, engine, clock, boxes, events } = startUpdater()
    engine.feed = new Error(error)
    await updater.check(true)
    // The shown state carries the same words as the message box, not the raw error, which could
    // hold addresses or paths.
    expect(updater.current).toEqual({ kind: 'failed', message: words, at: clock.now() })
    expect(boxes).toEqual([{ type: 'warning', message: "Couldn't check for updates", detail: words }])
    expect(events).toEqual(['update.check_requested', 'update.failed'])
  })

  test('the configuration is written at the start, and again only when the feed moves', async () => {
    let feed = { name: 'release', url: 'https://a.example' }
    const { updater, engine, folder, events } = startUpdater({ feed: () => feed })
    const file = join(folder, 'app-update.yml')
    expect(engine.configuration).toBe(file)
    // With the file gone, a check that wrote it again would be noticed. The URL has not moved, so
    // the follower returns before it touches the disk.
    rmSync(file)
    await updater.check(false)
    expect(existsSync(file)).toBe(false)
    feed = { name: 'beta', url: 'https://b.example' }
    await updater.check(false)
    expect(readFileSync(file, 'utf8')).toBe(
      'provider: generic\nurl: https://b.example\nupdaterCacheDirName: notes-updater\n',
    )
    expect(events).toContain('update.channel')
  })

  test('a configuration that cannot be written fails the check, not the start', async () => {
    // A plain file stands where the folder should be, so writing the configuration into it fails.
    const inTheWay = join(temporaryFolder(), 'data')
    writeFileSync(inTheWay, '')
    const { updater } = startUpdater({ configDir: () => inTheWay })
    await updater.check(false)
    expect(updater.current.kind).toBe('failed')
    // The follower remembers a feed only after its configuration is written, so the next check
    // tries the write again and succeeds.
    rmSync(inTheWay)
    await updater.check(false)
    expect(updater.current.kind).toBe('current')
  })

  test('a version that is held back counts as none', async () => {
    // The reason is given only for a check that the person asked for, which also shows that the
    // host is told who asked.
    const { updater, engine, boxes } = startUpdater({ holdBack: (version, asked) => (asked ? `not ${version}` : null) })
    engine.feed = { version: '2.0.0' }
    await updater.check(true)
    expect([updater.current.kind, engine.downloads, boxes]).toEqual(['current', 0, [UP_TO_DATE]])
  })
})

describe('downloading', () => {
  test('from a check to the restart', async () => {
    const steps: string[] = []
    const rig = startUpdater({
      beforeInstall: (version) => void steps.push(`before ${version}`),
      prepareToQuit: () => void steps.push('prepare'),
    })
    const { updater, engine, states, boxes, notified } = rig
    // The download stays open until it is resolved below, so the calls in between meet a round
    // that is downloading.
    const download = rig.holdDownload()
    engine.feed = { version: '2.0.0' }
    const checked = updater.check(true)
    await rig.settle()
    // Both round to 37, and the expected states hold 37 once.
    for (const percent of [37.1, 37.4]) engine.emit('progress', percent)
    // Nothing is ready yet, so this press does nothing; the steps recorded further down would show
    // it otherwise.
    await updater.restartToUpdate()
    // This joins the running download and is answered at once with the "Downloading update" box.
    await updater.check(true)
    download.resolve()
    await checked
    expect(states).toEqual([
      { kind: 'checking' },
      ...[0, 37, 100].map((percent) => ({ kind: 'downloading', version: '2.0.0', percent })),
      { kind: 'ready', version: '2.0.0' },
    ])
    const detail = 'Version 2.0.0. Restart to update when it is ready.'
    // The end of the download brings a notification and no second box, although the first check
    // was asked for.
    expect([boxes, notified]).toEqual([[{ type: 'info', message: 'Downloading update', detail }], ['2.0.0']])

    // The second press finds an installation under way and returns, so the host's preparations run
    // once.
    await Promise.all([updater.restartToUpdate(), updater.restartToUpdate()])
    expect(steps).toEqual(['before 2.0.0', 'prepare'])
    expect(engine.installed).toEqual({ version: '2.0.0', silent: false, restart: true })
  })

  test.each([
    [() => 'it is forged', 'it is forged'],
    [() => Promise.reject(new Error('x'.repeat(300))), `it could not be checked (${'x'.repeat(200)})`],
    [
      () => Promise.reject(new Error("EACCES: permission denied, open '/home/ada/app'")),
      'it could not be checked (Something went wrong)',
    ],
  ])(
    'a refused download is deleted, said to the person who asked, and never installed',
    async (verifyDownload, why) => {
      // The cases cover a plain refusal and a verification that itself fails, which refuses too. A
      // long error is cut to 200 characters, and one that names a path is replaced by general
      // words.
      const { updater, engine, fileOf, boxes, quit } = startUpdater({ verifyDownload })
      engine.feed = { version: '2.0.0' }
      await updater.check(true)
      const box = refusalOf('2.0.0', why)
      expect([updater.current, boxes]).toMatchObject([{ kind: 'failed', message: box.detail }, [box]])
      // Applying the settings again must not switch install on quit back on for a refused file.
      updater.applySettings()
      expect([existsSync(fileOf('2.0.0')), engine.installOnQuit, quit()]).toEqual([false, false, undefined])
    },
  )

  test('a release that its description gives away is refused without a download, each time', async () => {
    const { updater, engine, boxes, quit } = startUpdater({ refuseRelease: () => 'it is forged' })
    engine.feed = { version: '2.0.0' }
    await updater.check(false)
    // The refusal is judged anew for this check, and only now is there a box, since the first
    // check was not asked for.
    await updater.check(true)
    const box = refusalOf('2.0.0', 'it is forged')
    expect([updater.current, boxes]).toMatchObject([{ kind: 'failed', message: box.detail }, [box]])
    expect([engine.downloads, quit()]).toEqual([0, undefined])
  })

  test('who asked is told that it is ready, by a message box where the system shows no notifications', async () => {
    // With no notification shown, the box is what remains to tell the person.
    const { updater, engine, boxes } = startUpdater({ notifyReady: () => false })
    engine.feed = { version: '2.0.0' }
    await updater.check(true)
    const detail = 'Version 2.0.0. Choose “Restart to Update” to use it.'
    expect(boxes).toEqual([{ type: 'info', message: 'Update ready', detail }])
  })

  test('a download that fails is said to the person who asked for the check', async () => {
    const { updater, engine, boxes } = startUpdater()
    engine.feed = { version: '2.0.0' }
    engine.fetchRelease = () => Promise.reject(new Error('ETIMEDOUT'))
    await updater.check(true)
    expect([updater.current.kind, boxes]).toMatchObject(['failed', [{ detail: "Couldn't reach the update server" }]])
  })

  test('install on quit is off during the verification, and counts again after it', async () => {
    const { updater, engine, find, settle, quit } = startUpdater()
    // A refusal first, so that install on quit starts out disabled and the later verdict has to
    // enable it again.
    await find('2.0.0', 'it is forged')
    const verdict = Promise.withResolvers<null>()
    const found = find('2.0.0', verdict.promise)
    await settle()
    // Settings that are applied in the middle of a verification must not override the pending
    // verdict.
    updater.applySettings()
    expect(engine.installOnQuit).toBe(false)
    verdict.resolve(null)
    await found
    expect(quit()).toBe('2.0.0')
  })
})

describe('while an update is ready', () => {
  async function withReadyUpdate(...own: Parameters<typeof startUpdater>) {
    const rig = startUpdater(...own)
    await rig.find('2.0.0')
    // The list is emptied in place, because the rig goes on adding to this same array.
    rig.states.length = 0
    return rig
  }

  test('only a newer version is fetched, once, and the ready one stays on offer until that is verified', async () => {
    const { updater, engine, states, notified, find, quit } = await withReadyUpdate()
    // The same version compares as equal to the ready one, so this costs a check but no download.
    await find('2.0.0')
    await Promise.all([find('3.0.0'), updater.check(false)])
    // Three checks are those of 2.0.0 twice and 3.0.0 once; the simultaneous one joined the last.
    // No checking or downloading state appears, since a ready update hides them.
    expect([engine.checks, engine.downloads, states]).toEqual([3, 2, [{ kind: 'ready', version: '3.0.0' }]])
    expect([notified, quit()]).toEqual([['2.0.0', '3.0.0'], '3.0.0'])
  })

  test('the host can say what replaces it', async () => {
    // The host's answer takes the place of the version comparison, so even the lower 1.5.0
    // replaces 2.0.0.
    const { updater, find } = await withReadyUpdate({ replaces: (version, pending) => version !== pending })
    await find('1.5.0')
    expect(updater.current).toEqual({ kind: 'ready', version: '1.5.0' })
  })

  test('a replacement is verified even when the engine tells of its file late', async () => {
    const { updater, engine, states, fileOf, find, settle } = await withReadyUpdate()
    // The download ends without any word of a file, so the round has to go on waiting for the
    // event.
    engine.download = async () => {}
    const found = find('3.0.0')
    await settle()
    expect(states).toEqual([])
    engine.emit('downloaded', { version: '3.0.0', refusal: 'it is forged' }, fileOf('3.0.0'))
    await found
    // A refused replacement takes the ready update off offer as well, unlike one that could not be
    // fetched.
    expect(updater.current.kind).toBe('failed')
  })

  test('a replacement that cannot be fetched leaves the ready one to restart into', async () => {
    const { updater, engine, states, events, find } = await withReadyUpdate()
    engine.fetchRelease = () => Promise.reject(new Error('ECONNREFUSED'))
    await find('3.0.0')
    // The failure is logged under its own name, and the empty list shows that the ready state was
    // not disturbed.
    expect([states, events.at(-1)]).toEqual([[], 'update.replace_failed'])
    await updater.restartToUpdate()
    expect(engine.installed?.version).toBe('2.0.0')
  })

  test('a restart does not wait for a replacement that is still on its way', async () => {
    const { updater, engine, find, holdDownload, settle } = await withReadyUpdate()
    holdDownload()
    // Not awaited: the round is still open when the restart comes, and the restart cuts it.
    void find('3.0.0')
    await settle()
    await updater.restartToUpdate()
    // The one cancel belongs to the download of 3.0.0, while the verified 2.0.0 is installed.
    expect([engine.installed?.version, engine.cancels]).toEqual(['2.0.0', 1])
  })

  test.each([
    [null, '3.0.0', []],
    ['it is forged', undefined, [refusalOf('3.0.0', 'it is forged')]],
  ])('a restart waits for the verdict on a replacement: %s', async (refusal, installed, said) => {
    const { updater, engine, boxes, find, settle, quit } = await withReadyUpdate()
    const verdict = Promise.withResolvers<string | null>()
    // The verdict is pending, so the round is at its verifying step when the restart is pressed.
    void find('3.0.0', verdict.promise)
    await settle()
    const restarted = updater.restartToUpdate()
    // Gives the restart every chance to go on, so that nothing installed below means that it is
    // really waiting.
    await settle()
    expect(engine.installed).toBeNull()
    verdict.resolve(refusal)
    await restarted
    // The restart marks the round as asked, which is why a refusal is told in a box. After it
    // nothing is ready any more, and neither the restart nor a later quit installs anything.
    expect([engine.installed?.version, boxes, quit()]).toEqual([installed, said, installed])
  })

  test('nothing replaces it while the system asks the person, and after a no it is offered again', async () => {
    const { updater, engine, boxes, find, settle } = await withReadyUpdate()
    const person = Promise.withResolvers<boolean>()
    // The installer stays open like a system prompt that the person has not answered yet.
    engine.runInstaller = () => person.promise
    const restarted = updater.restartToUpdate()
    await settle()
    // An installation is under way, so this check returns before it reaches the feed.
    await find('3.0.0')
    person.resolve(false)
    await restarted
    // A no is not a failure: 2.0.0 is back on offer and no box appears.
    expect([updater.current, engine.installed, boxes]).toEqual([{ kind: 'ready', version: '2.0.0' }, null, []])
    engine.runInstaller = async () => true
    await updater.restartToUpdate()
    expect(engine.installed?.version).toBe('2.0.0')
  })

  test('an install that fails is said, and the next check fetches that version again', async () => {
    const { updater, engine, boxes, notified, find } = await withReadyUpdate()
    engine.runInstaller = () => Promise.reject(new Error("ENOSPC: no space left on device, copyfile '/home/ada/app'"))
    await updater.restartToUpdate()
    // The words come from the kind of error, so the path in it does not reach the person.
    const detail = "The update to 2.0.0 was not installed: There isn't enough room on the disk."
    expect([boxes, engine.installOnQuit]).toEqual([
      [{ type: 'warning', message: "Couldn't install the update", detail }],
      false,
    ])
    // The failed install ended the ready state, so the same version is no longer turned away as
    // already pending.
    await find('2.0.0')
    // The second download makes it ready again, but the person is not notified of the same version
    // twice.
    expect([updater.current.kind, engine.downloads, notified]).toEqual(['ready', 2, ['2.0.0']])
  })

  test('what the system lacks is named, and the update stays on offer', async () => {
    const { updater, engine, boxes, states } = await withReadyUpdate()
    engine.runInstaller = async () => ({ kind: 'not-allowed', why: 'A package is missing.' })
    await updater.restartToUpdate()
    // Going back to ready, and not to failed, keeps the downloaded file on offer for another try.
    expect(states).toEqual([
      { kind: 'installing', version: '2.0.0' },
      { kind: 'ready', version: '2.0.0' },
    ])
    expect(boxes).toMatchObject([{ detail: 'The update to 2.0.0 was not installed: A package is missing.' }])
  })

  test.each([true, false])('after a long installation the person is asked for the restart: %s', async (agrees) => {
    const { updater, engine } = await withReadyUpdate({ mayRestart: () => agrees })
    engine.runInstaller = async () => {
      // Replaces itself during the first call: that one reports a finished installation, and a
      // second call, made if the person agrees, restarts.
      engine.runInstaller = async () => true
      return { kind: 'installed' }
    }
    await updater.restartToUpdate()
    // The state is ready in both cases, because it is shown before the person is asked; the
    // installed version tells them apart.
    expect([updater.current.kind, engine.installed !== null]).toEqual(['ready', agrees])
  })

  test('who asks for a check after a failed install is answered', async () => {
    const { updater, engine, boxes } = await withReadyUpdate()
    engine.runInstaller = () => Promise.reject(new Error('it broke'))
    await updater.restartToUpdate()
    await updater.check(true)
    // The second check fetches 2.0.0 again. Having been notified of it once already, the person is
    // answered by a box this time.
    expect(boxes.map(({ message }) => message)).toEqual(["Couldn't install the update", 'Update ready'])
  })

  test('a state shown for a picture is decorated, and restarts nothing', async () => {
    const { updater, engine } = await withReadyUpdate({ decorate: (state) => ({ ...state, channel: 'beta' }) })
    // 9.0.0 looks ready, but showing it also blocks restarts, so the press below installs nothing,
    // not even the real 2.0.0.
    updater.showForCapture({ kind: 'ready', version: '9.0.0' })
    await updater.restartToUpdate()
    expect([updater.current, engine.installed]).toEqual([{ kind: 'ready', version: '9.0.0', channel: 'beta' }, null])
  })
})

/** A value that a test changes, and that tells its listeners. */
function watched<Value>(value: Value) {
  const listeners = new Set<(value: Value) => void>()
  return {
    listeners,
    get: () => value,
    set(next: Value) {
      // Set before the listeners are told, so one that calls get sees the new value.
      value = next
      for (const listener of listeners) listener(next)
    },
    onChange(listener: (value: Value) => void) {
      listeners.add(listener)
      // Unsubscribing removes the listener from the set, whose size a test reads to see that
      // nothing stays behind.
      return () => void listeners.delete(listener)
    },
  }
}

describe('quiet', () => {
  function withQuiet() {
    const quiet = watched(false)
    return {
      quiet,
      ...startUpdater({ quiet: { active: quiet.get, onChange: quiet.onChange, declare: () => () => {} } }),
    }
  }

  test('holds a check until it ends', async () => {
    const { quiet, updater, engine, boxes, settle } = withQuiet()
    quiet.set(true)
    await updater.check(true)
    // The person is told that the check is paused, and the feed has not been asked.
    expect([engine.checks, boxes]).toMatchObject([0, [{ message: 'Update check paused' }]])
    quiet.set(false)
    await settle()
    // The check made up for afterwards runs as a background one, so the number of boxes stays at
    // one.
    expect([engine.checks, boxes.length]).toEqual([1, 1])
  })

  test('that begins during a check lets no download start', async () => {
    const { quiet, updater, engine, find } = withQuiet()
    const found = find('2.0.0')
    // The check is still running and has found nothing to cancel yet, so the updater has to
    // remember the cut until the answer arrives.
    quiet.set(true)
    await found
    expect([updater.current, engine.downloads]).toEqual([{ kind: 'idle' }, 0])
  })

  test('cuts a download without a failure, and however short it is the download is taken up again', async () => {
    const { quiet, states, find, holdDownload, settle } = withQuiet()
    const download = holdDownload()
    const found = find('2.0.0')
    await settle()
    quiet.set(true)
    // Quiet ends while the cut round is still winding down, so nothing can resume at this moment.
    // The updater takes the check up when that round is over.
    quiet.set(false)
    download.resolve()
    await found
    // Idle, and not failed, marks the cut. The two downloading states after it are the second
    // round's 0 and 100 percent.
    expect(states.map(({ kind }) => kind).join()).toBe(
      'checking,downloading,idle,checking,downloading,downloading,ready',
    )
  })
})

describe('live runs', () => {
  async function waitingForTwo() {
    const count = watched(2)
    // `counts` records how often the updater asks for the number of live runs, and `agrees` is the
    // person's answer to a restart that would stop them.
    const person = { agrees: false, counts: 0 }
    const liveCount = () => {
      person.counts++
      return count.get()
    }
    const rig = startUpdater({ runs: { liveCount, mayRestartNow: () => person.agrees, onChange: count.onChange } })
    await rig.find('2.0.0')
    // The first press: with two runs live it starts the wait and installs nothing.
    await rig.updater.restartToUpdate()
    return { count, person, ...rig }
  }

  test('a restart waits until the last has ended, also through a replacement', async () => {
    const { count, person, updater, engine, clock, find } = await waitingForTwo()
    // The 0 lasts no time at all before 3 follows, so it must not set off the restart.
    for (const next of [0, 3, 1]) count.set(next)
    await clock.advance(1000)
    await find('3.0.0')
    // The wait moves over to 3.0.0 with the current number. Counting at the press and again after
    // each of the three changes would make at least 4, so changes in quick succession are taken
    // together.
    expect([updater.current, person.counts]).toEqual([{ kind: 'ready', version: '3.0.0', waitingFor: 1 }, 3])
    count.set(0)
    // The restart comes 300 ms after the last run has ended: not at 299, but one millisecond
    // later.
    await clock.advance(299)
    expect(engine.installed).toBeNull()
    await clock.advance(1)
    // No listener is left on the count, so later runs cannot set off another restart.
    expect([engine.installed?.version, count.listeners.size]).toEqual(['3.0.0', 0])
  })

  test('a second press asks the person', async () => {
    const { person, updater, engine } = await waitingForTwo()
    // The update is already waiting, so this press asks the person, who says no, and the wait goes
    // on.
    await updater.restartToUpdate()
    expect(engine.installed).toBeNull()
    person.agrees = true
    // Both runs are still live here; the person's yes is enough to install.
    await updater.restartToUpdate()
    expect(engine.installed?.version).toBe('2.0.0')
  })
})
