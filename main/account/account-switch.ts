import type { ListedApp, PersonList, PersonListRead } from '../app-list'
import type { AppWindows } from '../app-windows'
import { recording } from '../errors'
import type { InstalledEntry } from '../installed-apps'
import { ACCOUNT_KEY } from '../profile-session'
import { whileRemoving } from '../run-state'
import type { Services } from '../services'
import { everyStep } from '../steps'
import type { AccountState } from './account-state'
import { type Held, Hold } from './hold'
import { addedByOthers, heldFrom, type Installation, switchPlan } from './switch-plan'

interface AccountSwitchHost
  extends Pick<
    Services,
    'layer' | 'installed' | 'launchers' | 'signIn' | 'record' | 'forgetErrors' | 'state' | 'changes' | 'drawnPictures'
  > {
  readonly windows: AppWindows
  readonly personList: PersonList
  readonly account: AccountState
  readonly removeInstalled: (key: string) => Promise<void>
  readonly showAnApp: () => void
  readonly showFirstScreen: () => void
  /** Closes the windows that show the web site to the account. */
  readonly closeAccountWindows: () => void
  /** The same, but for those in which somebody has typed. */
  readonly closeUntypedAccountWindows: () => void
}

/**
 * The installed apps belong to one person. When another signs in, the apps that the platform has not given to them are
 * removed. Until their list has come, no app of the first person opens. When it can't be read, the switch is held, and
 * nothing is removed.
 */
export class AccountSwitch {
  readonly #host: AccountSwitchHost
  readonly #hold: Hold
  /**
   * The apps that a switch has yet to remove or to sign out. They stay shut until then, although the switch is no
   * longer held.
   */
  readonly #settling = new Set<string>()
  /** Who was signed in to the account when that was last looked at. */
  #present: string | null = null
  /** Whose list has come last. The apps become theirs once all others are removed. */
  #listCameFor: string | null = null
  /** Who has had all that the apps share since it was last emptied; null for the person to whom they belong. */
  #sharedWith: string | null = null
  /** To whom the web site's pages in the account's profile are shown. */
  #shownTo: string | null = null
  /**
   * The take-over that began last. The next one waits for it, since a sign-in, the home and the retry may all bring the
   * same list.
   */
  #turn: Promise<unknown> = Promise.resolve()

  constructor(host: AccountSwitchHost) {
    this.#host = host
    this.#hold = new Hold(host, () => void recording(host.record, { what: 'switch-retry-failed' }, () => this.#retry()))
  }

  held(): Held | null {
    return this.#hold.current
  }

  isHeld(key: string): boolean {
    const person = this.#waitsForList()
    return this.#settling.has(key) || (person !== null && heldFrom(person, this.#installation()).includes(key))
  }

  /** The installed apps that may open now. Menus, strips and launchers offer no others. */
  openable(): InstalledEntry[] {
    return this.#host.installed.all().filter(({ key }) => !this.isHeld(key))
  }

  /** Who is signed in to the account now. Nobody else's apps open from then on. */
  notePresent(person: string | null): void {
    this.#present = person
    this.#host.installed.holdFor(this.#waitsForList())
  }

  /** Once somebody is signed in to the account, in whatever way. Returns their list, where it could be read. */
  async signedInAs(): Promise<readonly ListedApp[] | null> {
    const { installed, personList, account } = this.#host
    const nobodys = installed.person() === null && installed.all().length > 0
    const ownerUnknown = nobodys && (installed.signedOut() || installed.ownerUnknown())
    if (ownerUnknown) installed.markOwnerUnknown()
    const hasFormerSignedOut = installed.hasPersonSignedOut()
    installed.setSignedOut(false)
    account.set({ signedIn: true })
    const present = await this.#personNow()
    this.notePresent(present)
    await this.#closeFormerPages(present)
    // A sign-out has emptied it. What came there since can wait for the list.
    if (hasFormerSignedOut) this.#sharedWith = null
    else if (present !== null && installed.person() !== null) await this.#shareWith(present)
    // Whoever is back needs no list for that, which can take long to come.
    if (present !== null && present === installed.person()) await this.#takeOverFor(present, null)
    const { person, list } = await personList.read()
    if (person !== null) await this.#takeOverFor(person, list, ownerUnknown)
    return list
  }

  /**
   * To be called by whatever shows the list, each time it has read it, and before it is drawn. A held switch may have waited for
   * that, and a page of the web site can sign somebody in or out without a word to us.
   */
  async listRead({ person, list, failed }: PersonListRead): Promise<void> {
    const { installed, windows } = this.#host
    await this.#turn
    const isAnother = installed.person() !== null && installed.person() !== person
    if (person !== null && list && (this.held() || isAnother)) await this.#takeOverFor(person, list)
    if (!list && !failed) await this.shutWithoutAccount()
    // The platform knows the session again, which it had refused.
    if (list && installed.signedOut() && (await this.#personNow()) === person) {
      await this.signedInAs()
      windows.signIns.signedInAgain()
    }
  }

  /**
   * To be called when nobody seems to be signed in to the account: the platform can end its session alone, and the apps would stay
   * open to whoever comes next. None opens then until somebody signs in. Nothing is emptied, and a window in which the person
   * has typed stays as it is, since they may not have sent that yet.
   */
  async shutWithoutAccount(): Promise<void> {
    const { installed, signIn, windows, account, closeUntypedAccountWindows } = this.#host
    if (installed.person() === null || installed.signedOut() || this.held()) return
    // Cookies that cannot be read say nothing.
    const person = await signIn.person().catch(() => undefined)
    const isOut = person === null || (person !== undefined && (await signIn.isSessionRefused(ACCOUNT_KEY)))
    if (!isOut) return
    installed.noteSessionEnded()
    account.set({ signedIn: false })
    closeUntypedAccountWindows()
    const shut = windows.all().map(async ({ key, showing }) => {
      const isChatGone = await windows.chats.leaveChat(key)
      const isShut = isChatGone && showing === 'app' && !windows.isTypedIn(key)
      if (isShut && installed.signedOut()) void windows.loading.load(key)
    })
    await Promise.all(shut)
  }

  async settleAtStart(person: string): Promise<void> {
    const { installed } = this.#host
    this.#shownTo = person
    if (installed.person() !== person) await this.#takeOverFor(person, null, installed.ownerUnknown())
  }

  /** For whom the installed apps are kept shut, since only their list can tell which are theirs. */
  #waitsForList(): string | null {
    const { installed } = this.#host
    const hasOwner = installed.person() !== null || installed.ownerUnknown()
    const isWaiting = hasOwner && this.#present !== installed.person() && this.#present !== this.#listCameFor
    return (isWaiting ? this.#present : null) ?? this.held()?.person ?? null
  }

  async #retry(): Promise<void> {
    const { signIn, personList } = this.#host
    if ((await signIn.person()) === null) return
    const { person, list } = await personList.read()
    if (person !== null && this.held()) await this.#takeOverFor(person, list)
  }

  /** When the cookies cannot be read, nobody counts as signed in. */
  #personNow(): Promise<string | null> {
    return this.#host.signIn.person().catch(() => null)
  }

  /** They would save what somebody has typed there in the name of whoever signs in next. A list can take long to come. */
  async #closeFormerPages(person: string | null): Promise<void> {
    const { installed, windows, forgetErrors, closeAccountWindows } = this.#host
    if (person === null || person === this.#shownTo) return
    this.#shownTo = person
    const belongsToAnother = installed.person() !== null && installed.person() !== person
    // They say where somebody has been, and would be sent in the name of whoever has signed in.
    if (belongsToAnother) forgetErrors()
    closeAccountWindows()
    for (const appWindow of windows.all()) {
      // An app can be signed in as the person before also where the account no longer was.
      const isAnothers = await this.#isAnothers(appWindow.key, person)
      if (isAnothers) windows.chats.resetChat(appWindow.key)
      const shownTo = appWindow.form === 'built' ? await windows.fromAccount.builtPerson(appWindow) : null
      const isBuiltAnothers = belongsToAnother || (shownTo !== null && shownTo !== person)
      // Whoever has signed in would write there in the name of the person before, or the page in theirs.
      if (appWindow.form === 'built' ? isBuiltAnothers : isAnothers) windows.signOuts.askForSignIn(appWindow)
      if (appWindow.form === 'built') await windows.fromAccount.keepAccountPerson(appWindow)
    }
  }

  #takeOverFor(person: string, list: readonly ListedApp[] | null, saidUnknown = false): Promise<void> {
    const { installed, signIn } = this.#host
    const takeOver = this.#turn.then(async () => {
      // Somebody else has signed in since, and their own take-over follows.
      if ((await signIn.person()) !== person) return
      const recorded = installed.person()
      const ownerUnknown = saidUnknown || this.held()?.ownerUnknown === true
      if (recorded === person) return this.#giveBack(person)
      if (recorded === null && !ownerUnknown && !this.held()) return installed.setPerson(person)
      if (list) await this.#settle(person, list, ownerUnknown)
      else await this.#holdFor({ person, ownerUnknown })
    })
    this.#turn = Promise.allSettled([takeOver])
    return takeOver
  }

  /** The person to whom the apps belong is back: they open again, and what others have added goes. */
  async #giveBack(person: string): Promise<void> {
    const others = addedByOthers(person, this.#installation())
    const wasHeld = this.held() !== null
    if (!wasHeld && others.length === 0) return
    this.#hold.release()
    await this.#whileSettling(others, async () => {
      await this.#shareWith(person)
      await this.#remove(others)
    })
  }

  async #holdFor(held: Held): Promise<void> {
    const { layer, installed, windows, state, record } = this.#host
    const former = this.held()
    this.#hold.set(held)
    const keys = heldFrom(held.person, this.#installation())
    if (!former) {
      const message = `a sign-in as another person: the list was not read; ${keys.length} app(s) held until it is`
      record({ what: 'switch-held', message })
    }
    const hadWindows = layer.windows.all().length > 0
    await whileRemoving(state, () => {
      for (const key of keys.filter((key) => windows.get(key))) {
        windows.close(key)
        installed.setOpen(key, true)
      }
    })
    // Without a window the application would run on, and nobody would know why.
    if (hadWindows && layer.windows.all().length === 0) this.#host.showFirstScreen()
    await this.#shareWith(held.person)
  }

  async #settle(person: string, list: readonly ListedApp[], ownerUnknown: boolean): Promise<void> {
    const { installed, launchers, state, record, drawnPictures } = this.#host
    const installation = this.#installation()
    const { keep, unchecked, remove } = switchPlan(person, list, ownerUnknown, installation)
    // What they have opened while they waited is theirs already.
    const former = heldFrom(person, installation)
    this.#listCameFor = person
    this.#hold.release()
    await this.#whileSettling(former, async () => {
      drawnPictures.forget()
      await this.#shareWith(person)
      for (const key of former.filter((key) => keep.has(key))) {
        await recording(record, { what: 'switch-forget-failed', profile: key }, () =>
          this.#passOn(key, person, unchecked.includes(key)),
        )
        this.#settling.delete(key)
      }
      await this.#remove(remove)
      const staying = [...keep, ...this.#installation().keys]
      if (!ownerUnknown)
        await recording(record, { what: 'launcher-not-removed' }, () => launchers?.removeAllBut(staying))
      state.dockAsked.clear()
      installed.handOver(person, keep)
    })
  }

  /** As soon as somebody else is there: the home begins anew with them, and whoever waits for their list may type in it. */
  async #shareWith(person: string): Promise<void> {
    const { installed, record, windows } = this.#host
    const former = this.#sharedWith ?? installed.person()
    this.#sharedWith = person
    if (former === person) return
    await recording(record, { what: 'switch-forget-failed' }, () => windows.profiles.forgetShared())
  }

  /** Takes everything of the former person, who may never have signed out, from an app that stays. */
  async #passOn(key: string, person: string, unchecked: boolean): Promise<void> {
    const { windows } = this.#host
    const { profiles } = windows
    const forget = unchecked || (await this.#isAnothers(key, person))
    await everyStep([
      () => (forget ? profiles.forgetSignIn(key) : profiles.forgetBuilt(key)),
      () => {
        if (!forget && windows.get(key)?.form !== 'built') return
        windows.signOuts.dropMarks((marked) => marked === key)
        windows.chats.resetChat(key)
        windows.loading.startOver(key)
      },
    ])
  }

  /** Whether somebody else has signed in to the app. When its profile cannot be read, it may be anybody's. */
  #isAnothers(key: string, person: string): Promise<boolean> {
    return this.#host.windows.profiles.ownerOf(key).then(
      (owner) => owner !== null && owner !== person,
      () => true,
    )
  }

  async #remove(keys: readonly string[]): Promise<void> {
    const { layer, installed, windows, state, record, removeInstalled, showAnApp } = this.#host
    if (keys.length === 0) return
    await whileRemoving(state, async () => {
      for (const key of keys) {
        if (installed.get(key))
          await recording(record, { what: 'switch-remove-failed', profile: key }, () => removeInstalled(key))
      }
      // Whoever has signed in at the home looks at their own apps there.
      if (layer.windows.all().length > 0) return
      // The former person has only just signed out, and for a while after that no app is signed in by itself.
      windows.signOuts.dropMarks(() => true)
      // This waits until all of them are gone, or the app shown might be the next to go.
      showAnApp()
    })
  }

  async #whileSettling(keys: readonly string[], work: () => Promise<void>): Promise<void> {
    const { state, changes } = this.#host
    for (const key of keys) this.#settling.add(key)
    try {
      await state.emptying.during(keys, work)
    } finally {
      this.#settling.clear()
      changes.tell()
    }
  }

  #installation(): Installation {
    const { installed } = this.#host
    return { keys: installed.all().map(({ key }) => key), adders: installed.addedWhileHeld() }
  }
}
