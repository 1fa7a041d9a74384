import { messageOf } from '@quendal/desktop-plumbing/message-of'
import { isChallenged, isGone, type OnDropped, type Opened, readOpenedAsPerson, statusOf } from '../answers'
import type { Pointer } from '../pointer'
import { ACCOUNT_KEY, keptProfile } from '../profile-session'
import type { AppWindow, QuickWindow } from './app-window'
import type { AppWindowsHost } from './host'
import type { OpenWindows } from './open-windows'
import { WindowFaces } from './window-face'

export type AnswerRead = { readonly opened: Opened } | { readonly failed: string; readonly status: number | null }

/** Reads what each window's app is now, and keeps it for the day that the platform cannot be reached. */
export class WindowAnswers {
  readonly #host: AppWindowsHost
  readonly #windows: OpenWindows
  readonly #faces: WindowFaces

  constructor(host: AppWindowsHost, windows: OpenWindows) {
    this.#host = host
    this.#windows = windows
    this.#faces = new WindowFaces(host)
  }

  /** The read at an opening. */
  async answerFor({ key, pointer }: AppWindow): Promise<AnswerRead> {
    const { record, installed, onOpened } = this.#host
    let opened: Opened
    try {
      opened = await this.#read(key, pointer, (place) => {
        const message = `the app's answer listed a place that is not https: ${place}`
        record({ what: 'place-not-https', message, profile: key })
      })
    } catch (error) {
      return this.#fallBack(key, pointer, error)
    }
    if (!installed.get(key)) return { opened }
    this.#keep(key, opened)
    void onOpened(key, opened, this.#windows.get(key)?.window ?? null).then(() => this.#showIcon(key))
    return { opened }
  }

  /** The read for a window that is open. Answers whether it brought a new revision, which the window then has. */
  async lookAgain(entry: QuickWindow, now: boolean): Promise<boolean> {
    const { layer, lookTimes } = this.#host
    const { key, pointer, window } = entry
    if (!entry.opened?.revision) return false
    if (!now && layer.clock.now() - entry.lookedAt < lookTimes.againAfterMs) return false
    entry.lookedAt = layer.clock.now()
    // The page in front of the person is still good, and the next look comes by itself.
    const opened = await this.#read(key, pointer, () => {}).catch(() => null)
    if (!opened || !this.#windows.isCurrent(entry)) return false
    if (!opened.revision || opened.revision === entry.opened.revision) {
      if (window.title() !== opened.name) window.setTitle(opened.name)
      return false
    }
    entry.opened = opened
    this.#keep(key, opened)
    return true
  }

  #read(key: string, pointer: Pointer, onDropped: OnDropped): Promise<Opened> {
    const { layer, addresses, brand } = this.#host
    const own = layer.profile(keptProfile(key))
    const account = brand ? own : layer.profile(keptProfile(ACCOUNT_KEY))
    return readOpenedAsPerson(layer, pointer, addresses.web, onDropped, own, account)
  }

  /** The pointer and the `open` mark are the window's to write: this answer may have come after it closed. */
  #keep(key: string, answer: Opened): void {
    const { installed, onAnswer } = this.#host
    const entry = installed.get(key)
    if (entry) installed.upsert({ ...entry, name: answer.name, answer, missing: undefined })
    this.#windows.missing.delete(key)
    this.#windows.get(key)?.window.setTitle(answer.name)
    onAnswer()
  }

  #fallBack(key: string, pointer: Pointer, error: unknown): AnswerRead {
    const { record, installed } = this.#host
    const kept = isGone(error) ? undefined : installed.get(key)?.answer
    const keptLast = isChallenged(error) ? 'answer-challenged-kept-last' : 'answer-unread-kept-last'
    const message = messageOf(error)
    record({ what: kept ? keptLast : 'could-not-open', message, profile: key, context: { ...pointer } })
    if (!kept) return { failed: message, status: statusOf(error) }
    this.#windows.get(key)?.window.setTitle(`${kept.name} (could not check for changes)`)
    this.#showIcon(key)
    return { opened: kept }
  }

  #showIcon(key: string): void {
    this.#faces.showIcon(key, this.#windows.get(key)?.window)
  }
}
