import type { DesktopWindow } from '@quendal/window-layer/port'
import type { Opened } from '../answers'
import type { Pointer } from '../pointer'
import type { Services } from '../services'
import type { AppNames } from './app-names'
import type { Docking } from './docking'
import type { FaceDrawer } from './face-drawer'

export interface FollowUpHost extends Pick<Services, 'installed' | 'entries' | 'faceFiles' | 'launchers'> {
  readonly names: AppNames
  readonly faceDrawer: FaceDrawer
  readonly docking: Docking
  readonly rebuildMenu: () => void
}

/** Gives an app that was opened its place in the system: picture, face, entry and launcher. */
export class FollowUp {
  readonly #host: FollowUpHost

  constructor(host: FollowUpHost) {
    this.#host = host
  }

  /** The app may be removed during any wait here, and nothing of it may then come back. */
  async onOpened(key: string, opened: Opened, window: DesktopWindow | null): Promise<void> {
    const { installed, entries, faceDrawer, docking, rebuildMenu } = this.#host
    const icon = await entries.keepPicture(key, opened, window)
    const entry = installed.get(key)
    if (!entry) return
    if (icon && icon !== entry.icon) installed.upsert({ ...entry, icon })
    await faceDrawer.drawFace(key, window)
    // The form may have changed meanwhile, too.
    const pointer = installed.get(key)?.pointer
    if (!pointer) return
    this.#writeEntry(key, pointer, opened.name)
    void docking.ensureLauncher(key, pointer, opened.name)
    this.#renameTwins(key, opened.name)
    rebuildMenu()
  }

  /** An app that was alone with its name now needs its company beside it too. */
  #renameTwins(key: string, name: string): void {
    const { installed, launchers, names, docking } = this.#host
    for (const twin of names.twinsOf(key, name)) {
      const entry = installed.get(twin.key)
      if (entry?.answer) this.#writeEntry(twin.key, entry.pointer, twin.name)
      if (entry && launchers?.existing(twin.key)) void docking.ensureLauncher(twin.key, entry.pointer, twin.name)
    }
  }

  #writeEntry(key: string, pointer: Pointer, name: string): void {
    const { installed, entries, faceFiles, names } = this.#host
    const icon = faceFiles.has(key) ? faceFiles.file(key) : (installed.get(key)?.icon ?? null)
    entries.writeEntry(key, pointer, names.entryNameOf(key, name), icon)
  }
}
