import { holdOrganization } from '@quendal/auth/desktop/organization-choice'
import { messageOf } from '@quendal/kit/message-of'
import { textOf } from '@quendal/kit/unknown-value'
import type { DesktopWindow, Page, View, WindowLayer } from '@quendal/window-layer/port'
import type { PlatformAddresses } from '../addresses'
import type { Place } from '../places'
import { sessionIn } from '../profile-session'
import type { OpenedChat } from '../published-apps'
import { READ_TIMEOUT_MS } from '../requests'
import { guardWindow, type Outside, remotePagePreferences } from '../safety'
import { takeOverSignOut } from '../sign-in'
import { whicheverWay } from '../steps'
import { groundColor, holdsWords, noteTyping } from '../windows'
import { chatAddress, themeCookie } from './chat-visit'
import { noticePage, SHARED_CHAT_LINE } from './notice-page'
import { returnOnceOnline } from './offline-chat'
import { panelLayout, panelWidth } from './panel-layout'
import { onChatShortcut } from './shortcut'

export interface ChatPanelHost {
  readonly layer: Outside & Pick<WindowLayer, 'app' | 'clock' | 'profile'>
  readonly addresses: Pick<PlatformAddresses, 'chat' | 'web'>
  readonly window: DesktopWindow
  /**
   * The name of the app's own storage profile. In one that other organizations' apps share, the chat of whichever was opened
   * last would get what is written here.
   */
  readonly profile: string
  /** Signs the person in there, where nothing else has done so. Returns whether the chat may be shown. */
  readonly signIn?: () => Promise<boolean>
  /** At "Sign out" in the chat. */
  readonly signOut?: () => Promise<void>
  readonly bridge?: string
  /** Where the chat may go besides its own origin. */
  readonly places: () => readonly Place[]
  /** The height that the strip takes. */
  readonly top: () => number
  /** Hears the width that the panel covers, whenever it opens, closes or takes a new size. */
  readonly onLayout: (taken: number) => void
  readonly onShortcut: () => void
  readonly onProblem: (words: string) => void
}

export interface ChatSettings {
  readonly chat: OpenedChat
  readonly companyId: string | null
}

/** The chat at the right edge of an app's window. It is loaded at its first opening, and ends with the window. */
export class ChatPanel {
  readonly #host: ChatPanelHost
  #chat: View | null = null
  #notice: View | null = null
  #shown = false
  #isReadByCompany = false
  #followsAppearance = false

  constructor(host: ChatPanelHost) {
    this.#host = host
    host.window.on('resized', () => this.#layout())
    host.window.once('closed', () => this.#closePages())
  }

  isOpen(): boolean {
    return this.#shown
  }

  /** Whether something is written there that was not sent. */
  async holdsWords(): Promise<boolean> {
    return this.#chat !== null && holdsWords(this.#host.layer.clock, this.#chat.page)
  }

  /** The company can begin to read along at any time. A chat that is loaded says so from then on. */
  tellOfReaders({ sharedWithCompany }: OpenedChat): void {
    this.#isReadByCompany ||= sharedWithCompany === true
    if (!this.#isReadByCompany || !this.#chat || this.#notice) return
    this.#notice = this.#makeNotice()
    if (this.#shown) this.#host.window.addView(this.#notice)
    this.#layout()
  }

  taken(): number {
    const { window } = this.#host
    return this.#shown && !window.isDestroyed() ? panelWidth(window.contentSize().width) : 0
  }

  owns(page: Page): boolean {
    return this.#chat?.page === page
  }

  toggle(settings: ChatSettings): void {
    const { window } = this.#host
    if (!settings.chat.on || window.isDestroyed()) return
    const chat = this.#chat ?? this.#makeViews(settings)
    this.#show(!this.#shown)
    if (this.#shown) chat.page.focus()
  }

  /** After a sign-out. The next opening loads the chat for whoever is signed in then. */
  reset(): void {
    this.#shown = false
    this.#closePages()
    this.#host.onLayout(0)
  }

  #show(shown: boolean): void {
    const { window, onLayout } = this.#host
    this.#shown = shown
    for (const view of this.#views()) {
      if (shown) window.addView(view)
      else window.removeView(view)
    }
    if (shown) this.#layout()
    else onLayout(0)
  }

  #views(): View[] {
    return [this.#notice, this.#chat].filter((view) => view !== null)
  }

  /** A view whose page is closed leaves its window by itself. */
  #closePages(): void {
    const views = this.#views()
    this.#notice = null
    this.#chat = null
    for (const { page } of views) page.close()
  }

  #layout(): void {
    if (!this.#shown) return
    const { layer, window, top, onLayout } = this.#host
    const { notice, chat } = panelLayout(window.contentSize(), top(), this.#notice !== null, layer.app.textScale())
    this.#notice?.setBounds(notice)
    this.#chat?.setBounds(chat)
    onLayout(this.taken())
  }

  #makeViews({ chat, companyId }: ChatSettings): View {
    const { layer, addresses, profile, signIn, signOut, bridge, places, onShortcut } = this.#host
    const view = layer.windows.createView({ ...remotePagePreferences(profile), bridge })
    this.#chat = view
    this.tellOfReaders(chat)
    noteTyping(view.page, { throughLoads: true })
    onChatShortcut(view.page, onShortcut)
    guardWindow(layer, view, {
      places: () => [{ origin: addresses.chat, prefix: '' }, ...places()],
      intercept: (address) => takeOverSignOut(view.page, address, addresses.web, signOut),
    })
    view.setBackground(groundColor(layer.app))
    const prepare = async () => {
      if ((await signIn?.()) === false) return this.reset()
      await Promise.all([this.#forCompany(companyId), this.#followAppearance()])
    }
    returnOnceOnline(layer.clock, view.page, prepare)
    // A chat that closes its own page, whose process dies or whose person is gone, would leave a hole beside the app.
    for (const end of ['destroyed', 'process-ended', 'emptied'] as const)
      view.page.once(end, () => this.#chat === view && this.reset())
    const load = async () => {
      const begunAt = layer.clock.now()
      await prepare()
      // The sign-in has waited for as long as a page may, so the chat would wait in vain too.
      const isInVain = layer.clock.now() - begunAt >= READ_TIMEOUT_MS
      await view.page.load(chatAddress(addresses.chat, chat), isInVain ? { respondsWithinMs: 1 } : {})
    }
    void whicheverWay(load())
    return view
  }

  #makeNotice(): View {
    const { layer } = this.#host
    const view = layer.windows.createView({ ...remotePagePreferences('chat-notice'), scripts: false, plain: true })
    guardWindow(layer, view, { places: () => [] })
    void whicheverWay(view.page.load(noticePage(SHARED_CHAT_LINE)))
    return view
  }

  /** The chat opens as a visit to the company, not in the organization that the person used last. */
  async #forCompany(companyId: string | null): Promise<void> {
    const { layer, addresses, window, onProblem } = this.#host
    if (!companyId) return
    try {
      const profile = layer.profile(this.#host.profile)
      const person = await sessionIn(profile, addresses.web, true)
      if (!person || window.isDestroyed()) return
      await holdOrganization(profile.cookies, addresses.chat, person.userId, companyId, layer.clock)
    } catch (error) {
      onProblem(messageOf(error))
    }
  }

  async #followAppearance(): Promise<void> {
    const { layer, addresses, window, profile, onProblem } = this.#host
    if (!this.#followsAppearance) {
      this.#followsAppearance = true
      const unlisten = layer.app.on('theme-changed', () => {
        this.#chat?.setBackground(groundColor(layer.app))
        void this.#followAppearance()
      })
      window.once('closed', unlisten)
    }
    try {
      await layer.profile(profile).cookies.set(themeCookie(addresses.chat, layer.app.isDark(), layer.clock.now()))
    } catch (error) {
      onProblem(`the chat's appearance was not set: ${textOf(error)}`)
    }
  }
}
