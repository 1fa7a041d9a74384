import { messageOf } from '@quendal/kit/message-of'
import type { ListedApp, PersonList } from '../app-list'
import { type RecordError, recording } from '../errors'
import type { AppFaces, FaceFiles, InstalledFaces } from '../faces'
import type { InstalledApps, InstalledEntry } from '../installed-apps'
import { appKey, type Pointer, quickPointer } from '../pointer'
import type { RunState } from '../run-state'
import type { ShellFiles } from '../shell-files'
import type { AppNames } from '../system-entries'
import type { Home } from '../windows'
import type { MacLaunchers } from './mac-launchers'

interface DockingHost {
  readonly files: ShellFiles
  readonly installed: InstalledApps
  readonly launchers: MacLaunchers | null
  readonly faces: AppFaces
  readonly faceFiles: FaceFiles
  readonly record: RecordError
  readonly state: RunState
  readonly firstScreen: Home
  /** An app that is held for an account switch is another person's. */
  readonly accountSwitch: { isHeld(key: string): boolean; openable(): readonly InstalledEntry[] }
  readonly personList: PersonList
  readonly names: AppNames
  readonly installedFaces: InstalledFaces
}

/** Which apps have a launcher for the macOS Dock: all, by Dock Icons, but for those whose Keep in Dock is off. */
export class Docking {
  readonly #host: DockingHost
  /** The launchers being made now, which already count as docked. */
  readonly #making = new Set<{ readonly key: string }>()

  constructor(host: DockingHost) {
    this.#host = host
  }

  isDocked(key: string): boolean {
    if (!this.#isWanted(key)) return false
    return [...this.#making].some((make) => make.key === key) || Boolean(this.#host.launchers?.existing(key))
  }

  /** Makes or refreshes one launcher. It never rejects. */
  async ensureLauncher(key: string, pointer: Pointer): Promise<void> {
    const { files, launchers, faceFiles, names, record, state } = this.#host
    if (!this.#isWanted(key) || state.quitting || state.emptying.has(key) || pointer?.kind !== 'app') return
    const make = { key }
    this.#making.add(make)
    try {
      const iconPng = faceFiles.has(key) ? faceFiles.macFile(key) : files.neutralIcon
      await launchers?.ensure({
        key,
        app: pointer.app,
        form: pointer.form,
        name: names.entryNameOf(key),
        iconPng,
      })
    } catch (error) {
      record({ what: 'launcher-not-made', message: messageOf(error), profile: key })
    }
    this.#making.delete(make)
  }

  /** The listed apps get launchers without being installed, one at a time. */
  async dockYourApps(): Promise<void> {
    const { launchers, state, personList } = this.#host
    for (const app of personList.yourApps()) {
      const key = appKey(app.id)
      if (state.quitting || state.dockAsked.has(key) || !this.#isWanted(key) || launchers?.existing(key)) continue
      state.dockAsked.add(key)
      await this.#dockListed(app)
    }
  }

  setDockIcons(on: boolean): void {
    const { installed, launchers, record, state, accountSwitch } = this.#host
    installed.setDockIcons(on)
    if (!launchers) return
    if (on) {
      state.dockAsked.clear()
      for (const app of accountSwitch.openable()) void this.ensureLauncher(app.key, app.pointer)
      void this.dockYourApps()
    } else {
      const removeAll = () => launchers.removeAll(installed.all().map(({ key }) => key))
      void recording(record, { what: 'launcher-not-removed' }, removeAll)
    }
  }

  /** Goes by what is stored, since the tick in the menu may be out of date. */
  toggleDockIcons(): void {
    this.setDockIcons(!this.#host.installed.dockIcons())
  }

  async keepInDock(id: string, on: boolean): Promise<void> {
    const { installed, launchers, record, accountSwitch, personList } = this.#host
    const key = appKey(id)
    const app = personList.yourApp(key)
    if (!app || !launchers || accountSwitch.isHeld(key)) return
    installed.setDockKept(key, on)
    if (on) {
      if (!installed.dockIcons()) this.#turnOnOnlyFor(key)
      if (!installed.get(key)) installed.upsert({ key, pointer: quickPointer(id), open: false, name: app.name })
      await this.#dockListed(app)
    } else await recording(record, { what: 'launcher-not-removed', profile: key }, () => launchers.remove(key))
  }

  #isWanted(key: string): boolean {
    const { installed, launchers } = this.#host
    return launchers !== null && installed.dockIcons() && installed.dockKept(key)
  }

  /**
   * Turns Dock Icons on, and Keep in Dock off for all others, since the person asked for one app alone. Apps that are
   * held for an account switch are another person's, and stay as they are.
   */
  #turnOnOnlyFor(key: string): void {
    const { installed, accountSwitch, personList } = this.#host
    const keys = [...installed.all().map((app) => app.key), ...personList.yourApps().map(({ id }) => appKey(id))]
    for (const other of keys) if (other !== key && !accountSwitch.isHeld(other)) installed.setDockKept(other, false)
    installed.setDockIcons(true)
  }

  async #dockListed({ id, name, kind, icon }: ListedApp): Promise<void> {
    const { installed, faces, faceFiles, firstScreen, personList, installedFaces } = this.#host
    const key = appKey(id)
    if (!faceFiles.has(key) && firstScreen.window) {
      const picture = await faces.picture(icon)
      if (personList.yourApp(key)) await installedFaces.drawFace(key, firstScreen.window, { name, kind, picture })
    }
    if (personList.yourApp(key)) await this.ensureLauncher(key, installed.get(key)?.pointer ?? quickPointer(id))
  }
}
