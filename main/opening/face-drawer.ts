import { messageOf } from '@quendal/desktop-plumbing/message-of'
import type { DesktopWindow } from '@quendal/window-layer/port'
import { type FaceSubject, faceSvg } from '../app-icon'
import { FaceDrawingEnded } from '../face-png'
import type { Services } from '../services'
import type { AppWindows } from '../windows'

export interface FaceDrawerHost extends Pick<Services, 'installed' | 'faces' | 'faceFiles' | 'record' | 'state'> {
  readonly windows: AppWindows
}

/** Keeps each app's face files as its name and picture are now. */
export class FaceDrawer {
  readonly #host: FaceDrawerHost
  /** Each app's last drawing under way: two at once would write the same files. */
  readonly #drawing = new Map<string, Promise<void>>()

  constructor(host: FaceDrawerHost) {
    this.#host = host
  }

  /** Answers whether the face files are there afterwards. `given` is the subject of an app that is only listed. */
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
    const { faceFiles, record, state } = this.#host
    if (!window || window.isDestroyed() || state.quitting || state.removals.has(key)) return
    try {
      const subject = given ?? this.#installedSubject(key)
      if (!subject) return
      const svgAt = (size: number) => faceSvg(subject, size)
      if (!faceFiles.current(key, svgAt)) await faceFiles.write(window, key, svgAt)
    } catch (error) {
      if (!(error instanceof FaceDrawingEnded))
        record({ what: 'face-not-drawn', message: messageOf(error), profile: key })
    }
  }

  #installedSubject(key: string): FaceSubject | undefined {
    const { installed, faces, windows } = this.#host
    const entry = installed.get(key)
    return entry && faces.subjectFromFile({ name: windows.shownName(entry), kind: entry.answer?.kind }, entry.icon)
  }
}
