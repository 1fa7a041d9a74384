import type { DesktopWindow, Page } from '@quendal/window-layer/port'
import { appKey } from '../pointer'
import { profileName, sessionIn } from '../profile-session'
import type { OpenedChat } from '../published-apps'
import { ChatPanel, type ChatPanelHost, type ChatSettings } from './chat-panel'
import { onChatShortcut } from './shortcut'

export interface BuiltChat extends Pick<OpenedChat, 'assistant' | 'sharedWithCompany'> {
  readonly companyId: string | null
}

export interface BuiltChatFrame {
  /** The page that shows the app; the window's own without one. */
  readonly page?: Page
  readonly top?: () => number
  /** Lays the page out beside a panel that is this wide. */
  readonly onLayout?: (taken: number) => void
}

export interface BuiltChatsHost extends Pick<ChatPanelHost, 'layer' | 'addresses'> {
  /** Writes a line to the error console. */
  readonly echo: (line: string) => void
}

interface Attached {
  readonly settings: ChatSettings
  readonly makePanel: () => Promise<ChatPanel>
  panel: ChatPanel | 'not-made' | 'being-made'
}

/**
 * The chats of the windows in the built form. A built page has no session on the web site, so its chat runs in a
 * profile that has one.
 */
export class BuiltChats {
  readonly #host: BuiltChatsHost
  readonly #attached = new WeakMap<DesktopWindow, Attached>()

  constructor(host: BuiltChatsHost) {
    this.#host = host
  }

  /** Nothing without a `chat`: the app's chat is off. */
  attachBuiltChat(
    window: DesktopWindow,
    appId: string,
    chat: BuiltChat | undefined,
    accountKey: string,
    { page = window.page, top = () => 0, onLayout = () => {} }: BuiltChatFrame = {},
  ): void {
    if (!chat) return
    const { layer, addresses, echo } = this.#host
    const { companyId, ...about } = chat
    const onShortcut = () => void this.toggleBuiltChat(window)
    const onProblem = (words: string) => echo(`company-app: chat-organization-not-set: ${words}`)
    const makePanel = async () => {
      const profile = await this.#profileWithPerson(appId, accountKey)
      return new ChatPanel({
        layer,
        addresses,
        window,
        profile,
        places: () => [],
        top,
        onLayout,
        onShortcut,
        onProblem,
      })
    }
    const settings = { chat: { ...about, on: true, app: appId }, companyId }
    this.#attached.set(window, { settings, makePanel, panel: 'not-made' })
    onChatShortcut(page, onShortcut)
  }

  builtChatOn(window: DesktopWindow): boolean {
    return !window.isDestroyed() && this.#attached.has(window)
  }

  async toggleBuiltChat(window: DesktopWindow): Promise<void> {
    const attached = this.#attached.get(window)
    if (!attached || window.isDestroyed() || attached.panel === 'being-made') return
    if (attached.panel === 'not-made') {
      attached.panel = 'being-made'
      attached.panel = await attached.makePanel()
    }
    attached.panel.toggle(attached.settings)
  }

  async openBuiltChat(window: DesktopWindow): Promise<void> {
    if (!this.#panelOf(window)?.isOpen()) await this.toggleBuiltChat(window)
  }

  resetBuiltChat(window: DesktopWindow): void {
    this.#panelOf(window)?.reset()
  }

  #panelOf(window: DesktopWindow): ChatPanel | null {
    const panel = this.#attached.get(window)?.panel
    return panel instanceof ChatPanel ? panel : null
  }

  /** The account's profile if somebody is signed in there, else the app's own, where the chat may ask for a sign-in. */
  async #profileWithPerson(appId: string, accountKey: string): Promise<string> {
    const { layer, addresses } = this.#host
    const account = profileName(accountKey)
    // When the cookies cannot be read, nobody counts as signed in.
    const person = await sessionIn(layer.profile(account), addresses.web, true).catch(() => null)
    return person ? account : profileName(appKey(appId))
  }
}
