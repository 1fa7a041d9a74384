/*
 * Starts a real `DesktopUpdater` on a fake engine and clock, and records what it tells its host in
 * arrays that a test can read. A test publishes a version with `find`, may hold its download, and
 * ends with `quit` to see what was installed. The fake layer is disposed of when the test
 * finishes, so this has to be called from within a running test.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { createFakeLayer } from '@quendal/window-layer/fake'
import { onTestFinished } from 'vitest'
import { DesktopUpdater, type UpdateBox, type UpdaterHost, type UpdateState } from '..'

export const HALF_HOUR_MS = 1_800_000

/** A started driver over the fake engine and clock, with all that it has said. */
export function startUpdater(own: Partial<UpdaterHost> = {}) {
  const folder = temporaryFolder()
  const fake = createFakeLayer()
  onTestFinished(() => fake.dispose())
  const { updates: engine, clock } = fake
  const fileOf = (version: string) => join(folder, `download-${version}`)
  engine.fetchRelease = async ({ version }) => {
    writeFileSync(fileOf(version), version)
    return fileOf(version)
  }
  const states: UpdateState[] = []
  const boxes: UpdateBox[] = []
  const notified: string[] = []
  const events: string[] = []
  const updater: DesktopUpdater = new DesktopUpdater({
    engine,
    clock,
    appName: 'Notes',
    isPackaged: true,
    offReason: null,
    configDir: () => folder,
    cacheDirName: 'notes-updater',
    feed: () => ({ name: 'release', url: 'https://feed.example/linux' }),
    settings: () => ({ checkEveryMs: HALF_HOUR_MS, installOnQuit: true }),
    log: (_level, event) => events.push(event),
    // `updater` is read when the callback runs. A call from within the constructor would throw,
    // since the constant has no value yet.
    changed: () => states.push(updater.current),
    prepareToQuit() {},
    installArgs: { silent: false, restart: true },
    tell: (box) => boxes.push(box),
    // `push` returns the new length, at least 1, so the version is recorded and counts as
    // announced.
    notifyReady: (version) => notified.push(version) > 0,
    upToDateDetail: () => 'Version 1.0.0',
    // `find` puts the refusal into the feed. Undefined becomes null, which accepts the file; a
    // promise keeps the verification open.
    verifyDownload: (_file, { refusal }) => (refusal as Promise<string | null> | string | undefined) ?? null,
    ...own,
  })
  updater.start()

  return {
    updater,
    engine,
    clock,
    folder,
    fileOf,
    states,
    boxes,
    notified,
    events,
    /** Publishes a version, with what the verification will say of it, and checks in the background. */
    find(version: string, refusal?: Promise<string | null> | string): Promise<void> {
      engine.feed = { version, refusal }
      return updater.check(false)
    },
    /** The next download hangs until the answer is resolved or rejected. */
    holdDownload() {
      const held = Promise.withResolvers<void>()
      const { fetchRelease } = engine
      engine.fetchRelease = async (release) => {
        // Put back before the wait, so that only one download hangs. Rejecting the answer fails
        // that one before its file is written.
        engine.fetchRelease = fetchRelease
        await held.promise
        return fetchRelease(release)
      }
      return held
    },
    settle: () => clock.advance(0),
    /** Answers the version that quitting installs. */
    quit() {
      fake.layer.app.quit()
      return engine.installed?.version
    },
  }
}
