import { messageOf } from '@quendal/kit/message-of'
import type { DesktopWindow } from '@quendal/window-layer/port'
import type { RecordError } from '../errors'
import type { InstalledApps } from '../installed-apps'
import type { RunState } from '../run-state'
import type { AppFaces } from './app-faces'
import { FaceDrawingEnded } from './drawings'
import type { FaceFiles } from './face-files'
import { type FaceSubject, faceSvg } from './face-svg'

export interface InstalledFacesHost {
  readonly installed: InstalledApps
  readonly faces: AppFaces
  readonly faceFiles: FaceFiles
  readonly record: RecordError
  readonly state: RunState
  /** The menus show faces. */
  readonly onDrawn: () => void
}

/** Keeps the face files of each installed app as its name and picture are now. */
export class InstalledFaces {
  readonly #host: InstalledFacesHost
  /** Each app's last drawing under way: two at once would write the same files. */
  readonly #drawing = new Map<string, Promise<void>>()

  constructor(host: InstalledFacesHost) {
    this.#host = host
  }

  /** Returns whether the face files are there afterwards. `given` is the subject of an app that is only listed. */
  async drawFace(key: string, window: DesktopWindow | null, given?: FaceSubject): Promise<boolean> {
    const drawing = this.settled(key).then(() => this.#draw(key, window, given))
    this.#drawing.set(key, drawing)
    await drawing
    if (this.#drawing.get(key) === drawing) this.#drawing.delete(key)
    return this.#host.faceFiles.has(key)
  }

  async settled(key: string): Promise<void> {
    await this.#drawing.get(key)
  }

  async #draw(key: string, window: DesktopWindow | null, given: FaceSubject | undefined): Promise<void> {
    const { faceFiles, record, state, onDrawn } = this.#host
    if (!window || window.isDestroyed() || state.quitting || state.emptying.has(key)) return
    try {
      const subject = given ?? this.#installedSubject(key)
      if (!subject) return
      const svgAt = (size: number) => faceSvg(subject, size)
      if (faceFiles.current(key, svgAt)) return
      await faceFiles.write(window, key, svgAt)
      onDrawn()
    } catch (error) {
      if (!(error instanceof FaceDrawingEnded))
        record({ what: 'face-not-drawn', message: messageOf(error), profile: key })
    }
  }

  #installedSubject(key: string): FaceSubject | undefined {
    const { installed, faces } = this.#host
    const app = installed.get(key)
    return app && faces.subjectFromFile({ name: installed.shownName(app), kind: app.answer?.kind }, app.icon)
  }
}
