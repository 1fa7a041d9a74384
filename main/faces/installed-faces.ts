import { messageOf } from '@quendal/kit/message-of'
import type { DesktopWindow, WindowLayer } from '@quendal/window-layer/port'
import type { RecordError } from '../errors'
import type { InstalledApps } from '../installed-apps'
import type { RunState } from '../run-state'
import type { AppFaces } from './app-faces'
import { FaceDrawingEnded } from './drawings'
import type { FaceFiles } from './face-files'
import { type FaceSubject, faceSvg } from './face-svg'

/** A busy machine can take longer over a face than a drawing may last. By then it has calmed down, as a rule. */
const DRAW_AGAIN_AFTER_MS = 30_000
const MOST_TRIES = 5

interface InstalledFacesHost {
  readonly layer: Pick<WindowLayer, 'clock'>
  readonly installed: InstalledApps
  readonly faces: AppFaces
  readonly faceFiles: FaceFiles
  readonly record: RecordError
  readonly state: RunState
  /** The menus show faces. */
  readonly onDrawn: () => void
  /** The face of an installed app was drawn after all, long after whoever asked for it has gone on without. */
  readonly onDrawnLate: (key: string) => void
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
    await this.#drawInTurn(key, window, given)
    return this.#host.faceFiles.has(key)
  }

  async settled(key: string): Promise<void> {
    await this.#drawing.get(key)
  }

  async #drawInTurn(key: string, window: DesktopWindow | null, given?: FaceSubject, tries = 1): Promise<void> {
    const drawing = this.settled(key).then(() => this.#draw(key, window, given, tries))
    this.#drawing.set(key, drawing)
    await drawing
    if (this.#drawing.get(key) === drawing) this.#drawing.delete(key)
  }

  async #draw(key: string, window: DesktopWindow | null, given: FaceSubject | undefined, tries: number): Promise<void> {
    const { layer, faceFiles, record, state, onDrawn, onDrawnLate } = this.#host
    if (!window || window.isDestroyed() || state.quitting || state.emptying.has(key)) return
    try {
      const subject = given ?? this.#installedSubject(key)
      if (!subject) return
      const svgAt = (size: number) => faceSvg(subject, size)
      if (faceFiles.current(key, svgAt)) return
      await faceFiles.write(window, key, svgAt)
      onDrawn()
      if (tries > 1) onDrawnLate(key)
    } catch (error) {
      if (error instanceof FaceDrawingEnded) return
      if (tries === 1) record({ what: 'face-not-drawn', message: messageOf(error), profile: key })
      // An app that is only listed may be off the list by then, and is drawn again with the next list.
      if (given || tries === MOST_TRIES) return
      layer.clock.after(DRAW_AGAIN_AFTER_MS, () => void this.#drawInTurn(key, window, undefined, tries + 1))
    }
  }

  #installedSubject(key: string): FaceSubject | undefined {
    const { installed, faces } = this.#host
    const app = installed.get(key)
    return app && faces.subjectFromFile({ name: installed.shownName(app), kind: app.answer?.kind }, app.icon)
  }
}
