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
  /** Whether nobody is signed in. The profiles of the apps may know the last person still. */
  readonly isSignedOut: () => boolean
  /** Writes a line to the error console. */
  readonly echo: (line: string) => void
}

interface Attached {
  readonly panel: ChatPanel
  /** Null while something else stands in the app's place. */
  settings: ChatSettings | null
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
  attachBuiltChat(window: DesktopWindow, appId: string, chat: BuiltChat | undefined, frame: BuiltChatFrame = {}): void {
    if (!chat) return
    const { companyId, ...about } = chat
    const attached = this.#attached.get(window) ?? this.#attach(window, appId, frame)
    attached.settings = { chat: { ...about, on: true, app: appId }, companyId }
  }

  /** The window shows its app no longer, perhaps because its person is gone. */
  endBuiltChat(window: DesktopWindow): void {
    const attached = this.#attached.get(window)
    if (!attached || window.isDestroyed()) return
    attached.settings = null
    attached.panel.reset()
  }

  builtChatOn(window: DesktopWindow): boolean {
    return this.#settingsOf(window) !== null
  }

  toggleBuiltChat(window: DesktopWindow): void {
    const settings = this.#settingsOf(window)
    if (settings) this.panelOf(window)?.toggle(settings)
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

  #settingsOf(window: DesktopWindow): ChatSettings | null {
    if (window.isDestroyed() || this.#host.isSignedOut()) return null
    return this.#attached.get(window)?.settings ?? null
  }

  #attach(
    window: DesktopWindow,
    appId: string,
    { page = window.page, top = () => 0, onLayout = () => {}, signIn, signOut }: BuiltChatFrame,
  ): Attached {
    const { layer, addresses, echo } = this.#host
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
    onChatShortcut(page, onShortcut, () => this.builtChatOn(window))
    const attached: Attached = { panel, settings: null }
    this.#attached.set(window, attached)
    return attached
  }
}
