import type { DesktopWindow, Page } from '@quendal/window-layer/port'
import { type AppForm, type AppPointer, type Pointer, pointerKey } from '../pointer'
import { AppProfiles } from './app-profiles'
import type { AppWindow } from './app-window'
import { makeBuiltWindow } from './built-window'
import { Carry } from './carry'
import { focusAgain } from './come-forward'
import { formOf, formToOpen, offersOtherForm } from './forms'
import type { AppWindowsHost } from './host'
import { Loading } from './loading'
import { OpenWindows } from './open-windows'
import { makeQuickWindow } from './quick-window'
import { isScreen } from './screens'
import { WindowSignIns } from './sign-ins'
import { WindowSignOuts } from './sign-outs'
import { WindowAnswers } from './window-answers'
import { WindowChats } from './window-chats'

/** The only place that makes app windows. What they do once open is shared among the members below. */
export class AppWindows extends OpenWindows {
  readonly profiles: AppProfiles
  readonly carry: Carry
  readonly chats: WindowChats
  readonly signOuts: WindowSignOuts
  readonly loading: Loading
  readonly signIns: WindowSignIns

  readonly #host: AppWindowsHost
  readonly #answers: WindowAnswers

  constructor(host: AppWindowsHost) {
    super(host)
    const answers = new WindowAnswers(host, this)
    const profiles = new AppProfiles(host)
    const carry = new Carry(host, this, profiles)
    const signOuts = new WindowSignOuts(host, this, profiles)
    const loading = new Loading(host, { windows: this, answers, profiles, carry, signOuts })
    this.#host = host
    this.#answers = answers
    this.profiles = profiles
    this.carry = carry
    this.chats = new WindowChats(host, this)
    this.signOuts = signOuts
    this.loading = loading
    this.signIns = new WindowSignIns(host, { windows: this, profiles, carry, signOuts, loading })
  }

  /**
   * The app has its window as soon as this is called, and the promise ends when its page is on its way.
   * `inPlaceOf` is the app whose strip chose this one, and whose window gives way.
   */
  async openApp(asked: Pointer, inPlaceOf: string | null = null): Promise<DesktopWindow> {
    const key = pointerKey(asked)
    const swapped = inPlaceOf === key ? undefined : this.get(inPlaceOf)
    const kept = this.#host.installed.get(key)?.answer
    const pointer = asked.kind === 'app' ? { ...asked, form: formToOpen(asked.form, kept) } : asked

    const open = this.get(key)
    if (open?.form === formOf(pointer)) {
      this.retire(swapped, open.window)
      focusAgain(open.window)
      void this.loading.lookAgain(key, true)
      return open.window
    }
    if (pointer.kind === 'app' && pointer.form === 'built') return this.#openBuilt(key, pointer, swapped)
    const entry = makeQuickWindow(this.#host, this, key, pointer)
    this.add(entry)
    this.retire(swapped, entry.window)
    await this.loading.load(key)
    return entry.window
  }

  /** The app whose window shows one of our screens in this page. */
  screenKeyOf(page: Page): string | null {
    const entry = this.all().find((open) => open.form === 'quick' && open.page === page)
    return entry && isScreen(this.#host.files, page) ? entry.key : null
  }

  isUpdated(key: string): boolean {
    return this.quick(key)?.updated === true
  }

  /** The open app in its other form, where it has one. */
  otherFormOf(key: string | null): AppPointer | null {
    const entry = this.get(key)
    if (entry?.pointer.kind !== 'app') return null
    if (!offersOtherForm(entry.form, this.#host.installed.get(entry.key)?.answer)) return null
    const form: AppForm = entry.form === 'quick' ? 'built' : 'quick'
    return { kind: 'app', app: entry.pointer.app, form, formGiven: true }
  }

  async #openBuilt(key: string, pointer: AppPointer, swapped: AppWindow | undefined): Promise<DesktopWindow> {
    const { entry, start } = makeBuiltWindow(this.#host, this, key, pointer)
    this.add(entry)
    this.retire(swapped, entry.window)
    const read = await this.#answers.answerFor(entry)
    await this.profiles.emptied(key)
    if (!this.isCurrent(entry)) return entry.window
    const answer = 'opened' in read ? read.opened : null
    if (formToOpen('built', answer) === 'quick') return this.openApp({ ...pointer, form: 'quick' })
    try {
      await start(answer)
    } catch (error) {
      // Closing a window ends its load, which is no failure.
      if (this.isCurrent(entry)) throw error
    }
    // Only now does the window have its chat, which the menu shows.
    this.#host.onAnswer()
    return entry.window
  }
}
