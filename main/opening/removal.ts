import { recording } from '../errors'
import { everyStep } from '../every-step'
import { whileRemoving } from '../run-state'
import type { Services } from '../services'
import { MISSING_APP_NAME } from '../store'
import type { AppWindows, FirstScreenWindow } from '../windows'
import type { FaceDrawer } from './face-drawer'

export interface RemovalHost
  extends Pick<Services, 'layer' | 'installed' | 'entries' | 'launchers' | 'record' | 'state'> {
  readonly windows: AppWindows
  readonly firstScreen: FirstScreenWindow
  readonly faceDrawer: FaceDrawer
  readonly showAnApp: () => void
  /** The menus and the strips follow. */
  readonly onAppsChanged: () => void
}

/** Remove App and Sign Out. Both ask first, and record what fails. */
export class Removal {
  readonly #host: RemovalHost

  constructor(host: RemovalHost) {
    this.#host = host
  }

  async removeApp(key: string): Promise<void> {
    const { record, state, windows, firstScreen, showAnApp, onAppsChanged } = this.#host
    const detail = 'Its window and sign-in on this computer go. Add it again any time.'
    if (!(await this.#confirmed(`Remove ${this.#nameOf(key)}?`, detail, 'Remove'))) return
    await whileRemoving(state, async () => {
      await recording(record, { what: 'remove-failed', profile: key }, () => this.removeInstalled(key))
      if (windows.count() === 0) showAnApp()
      onAppsChanged()
      firstScreen.refresh()
    })
  }

  /** Without asking. Every step is tried, and the first failure is thrown at the end. */
  async removeInstalled(key: string): Promise<void> {
    const { installed, entries, launchers, state, windows, faceDrawer } = this.#host
    const name = this.#nameOf(key)
    // Together, so that no start and no link finds an app that is listed and half gone.
    windows.close(key)
    installed.remove(key)
    windows.missing.delete(key)
    const removal = everyStep([
      // Closing its window has ended the drawing, unless that is on the first screen's.
      () => faceDrawer.settled(key),
      () => entries.removed(key, name),
      () => launchers?.remove(key),
      () => windows.profiles.remove(key),
    ])
    const ended = Promise.allSettled([state.removals.get(key), removal]).then(() => {
      if (state.removals.get(key) === ended) state.removals.delete(key)
    })
    state.removals.set(key, ended)
    await ended
    await removal
  }

  /** The apps stay installed. */
  async signOutEverywhere(): Promise<void> {
    const { record, windows, firstScreen } = this.#host
    if (!(await this.#confirmed('Sign out of My Orvek?', 'Every app on this computer signs out.', 'Sign Out'))) return
    await recording(record, { what: 'sign-out-failed' }, () => windows.signOuts.signOutAll())
    if (windows.count() === 0) firstScreen.show()
  }

  #nameOf(key: string): string {
    const entry = this.#host.installed.get(key)
    return entry ? this.#host.windows.shownName(entry) : MISSING_APP_NAME
  }

  async #confirmed(message: string, detail: string, yes: string): Promise<boolean> {
    const { dialogs, windows } = this.#host.layer
    const buttons = { buttons: [yes, 'Cancel'], defaultButton: 1, cancelButton: 1 }
    return (await dialogs.message({ type: 'warning', message, detail, ...buttons, parent: windows.focused() })) === 0
  }
}
