import type { DesktopWindow, Page } from '@quendal/window-layer/port'
import { WindowChats } from '../chat'
import { type AppForm, type AppPointer, type Pointer, pointerKey } from '../pointer'
import { isScreen } from '../screens'
import { focusAgain, holdsWords } from '../windows'
import { AppProfiles } from './app-profiles'
import { makeBuiltWindow } from './built-window'
import { formOf, formToOpen, offersOtherForm } from './forms'
import type { AppWindowsHost } from './host'
import { Loading } from './loading'
import { OpenWindows } from './open-windows'
import { PublishedReader } from './published-reader'
import { makeQuickWindow } from './quick-window'
import { SignInFromAccount } from './sign-in-from-account'
import { WindowSignIns } from './sign-ins'
import { WindowSignOuts } from './sign-outs'

/** The only place that makes app windows. What windows do once they are open is divided among the members below. */
export class AppWindows extends OpenWindows {
  readonly profiles: AppProfiles
  readonly fromAccount: SignInFromAccount
  readonly chats: WindowChats
  readonly signOuts: WindowSignOuts
  readonly loading: Loading
  readonly signIns: WindowSignIns

  readonly #host: AppWindowsHost
  readonly #reader: PublishedReader

  constructor(host: AppWindowsHost) {
    super(host)
    const profiles = new AppProfiles(host)
    const fromAccount = new SignInFromAccount(host, this, profiles)
    const reader = new PublishedReader(host, this, fromAccount)
    const signOuts = new WindowSignOuts(host, this, profiles)
    const loading = new Loading(host, {
      windows: this,
      reader,
      fromAccount,
      signOuts,
      openQuick: (pointer) => this.openApp(pointer),
    })
    this.#host = host
    this.#reader = reader
    this.profiles = profiles
    this.fromAccount = fromAccount
    this.chats = new WindowChats(host, this)
    this.signOuts = signOuts
    this.loading = loading
    this.signIns = new WindowSignIns(host, { windows: this, fromAccount, signOuts, loading })
  }

  /** The open windows that would give way to the app. Their pages may still be saving. */
  inTheWayOf(asked: Pointer, inPlaceOf: string | null = null): DesktopWindow[] {
    const key = pointerKey(asked)
    const open = this.get(key)
    const swapped = inPlaceOf === key ? undefined : this.get(inPlaceOf)
    const replaced = open?.form === formOf(this.#openable(asked)) ? undefined : open
    return [swapped, replaced].flatMap((appWindow) => appWindow?.window ?? [])
  }

  /**
   * The app has its window as soon as this is called, and the promise ends when its page is on its way.
   * `inPlaceOf` is the app whose strip chose this one, and whose window gives way.
   */
  async openApp(asked: Pointer, inPlaceOf: string | null = null): Promise<DesktopWindow> {
    const key = pointerKey(asked)
    const swapped = inPlaceOf === key ? undefined : this.get(inPlaceOf)
    const pointer = this.#openable(asked)

    const open = this.get(key)
    if (open?.form === formOf(pointer)) {
      this.retire(swapped, open)
      focusAgain(open.window)
      // An app that was gone, or could not be read, may be there by now.
      if (open.showing === 'problem') void this.loading.load(key)
      else void this.loading.lookAgain(key, true)
      return open.window
    }
    const appWindow =
      pointer.kind === 'app' && pointer.form === 'built'
        ? makeBuiltWindow(this.#host, this, key, pointer)
        : makeQuickWindow(this.#host, this, key, pointer)
    this.add(appWindow)
    this.retire(swapped, appWindow)
    if (appWindow.form === 'built') this.#reader.keepTitleRight(appWindow)
    await this.loading.load(key)
    // An app that the built form cannot draw has another window by now.
    return this.get(key)?.window ?? appWindow.window
  }

  /** Whether something is written in the app's page or its chat that was not sent, and would go with the window. */
  async holdsWords(key: string): Promise<boolean> {
    if (await this.chats.holdsWords(key)) return true
    const appWindow = this.get(key)
    if (appWindow?.showing !== 'app') return false
    return holdsWords(this.#host.layer.clock, appWindow.page)
  }

  /** The app whose window shows one of our screens in this page. */
  screenKeyOf(page: Page): string | null {
    const appWindow = this.all().find((open) => open.page === page)
    return appWindow && isScreen(this.#host.files, page) ? appWindow.key : null
  }

  /** Puts the app's face on its window, for one that was drawn only now. */
  showIcon(key: string): void {
    this.#reader.showIcon(key)
  }

  isUpdated(key: string): boolean {
    return this.quick(key)?.updated === true
  }

  /** The open app in its other form, where it has one. */
  otherFormOf(key: string | null): AppPointer | null {
    const appWindow = this.get(key)
    if (appWindow?.pointer.kind !== 'app') return null
    if (!offersOtherForm(appWindow.form, this.#host.installed.get(appWindow.key)?.answer)) return null
    const form: AppForm = appWindow.form === 'quick' ? 'built' : 'quick'
    return { kind: 'app', app: appWindow.pointer.app, form, formGiven: true }
  }

  /** In the form in which it can open, as far as that is known. */
  #openable(asked: Pointer): Pointer {
    if (asked.kind !== 'app') return asked
    return { ...asked, form: formToOpen(asked.form, this.#host.installed.get(pointerKey(asked))?.answer) }
  }
}
