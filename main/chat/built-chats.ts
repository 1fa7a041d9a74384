import type { DesktopWindow, Page } from '@quendal/window-layer/port'
import { appKey } from '../pointer'
import { profileName } from '../profile-session'
import type { OpenedChat } from '../published-apps'
import { ChatPanel, type ChatPanelHost, type ChatSettings } from './chat-panel'
import { onChatShortcut } from './shortcut'

export interface BuiltChat extends Pick<OpenedChat, 'assistant' | 'sharedWithCompany'> {
  readonly companyId: string | null
}

export interface BuiltChatFrame extends Pick<ChatPanelHost, 'signIn' | 'signOut'> {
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
  readonly panel: ChatPanel
}

/**
 * The chats of the windows in the built form. A built page has no session on the web site, so its chat runs in the profile
 * of the quick form.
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
    { page = window.page, top = () => 0, onLayout = () => {}, signIn, signOut }: BuiltChatFrame = {},
  ): void {
    if (!chat) return
    const { layer, addresses, echo } = this.#host
    const { companyId, ...about } = chat
    const onShortcut = () => this.toggleBuiltChat(window)
    const panel = new ChatPanel({
      layer,
      addresses,
      window,
      profile: profileName(appKey(appId)),
      signIn,
      signOut,
      places: () => [],
      top,
      onLayout,
      onShortcut,
      onProblem: (words) => echo(`company-app: chat-organization-not-set: ${words}`),
    })
    this.#attached.set(window, { settings: { chat: { ...about, on: true, app: appId }, companyId }, panel })
    onChatShortcut(page, onShortcut)
  }

  builtChatOn(window: DesktopWindow): boolean {
    return !window.isDestroyed() && this.#attached.has(window)
  }

  toggleBuiltChat(window: DesktopWindow): void {
    const attached = this.#attached.get(window)
    attached?.panel.toggle(attached.settings)
  }

  openBuiltChat(window: DesktopWindow): void {
    if (!this.panelOf(window)?.isOpen()) this.toggleBuiltChat(window)
  }

  resetBuiltChat(window: DesktopWindow): void {
    this.panelOf(window)?.reset()
  }

  panelOf(window: DesktopWindow): ChatPanel | undefined {
    return this.#attached.get(window)?.panel
  }
}
