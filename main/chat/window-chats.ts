import type { DesktopWindow, Page } from '@quendal/window-layer/port'
import type { Opened } from '../published-apps'
import type { ScreenPlace } from '../screens'
import type { Services } from '../services'
import type { BuiltChats } from './built-chats'
import type { ChatPanel } from './chat-panel'

/** An app's open window, as far as its chat goes. */
type ChatWindow = { readonly key: string; readonly window: DesktopWindow; readonly page: Page } & (
  | {
      readonly form: 'quick'
      readonly opened: Opened | null
      readonly chat: ChatPanel
      readonly showing: ScreenPlace['showing']
    }
  | { readonly form: 'built' }
)

interface ChatWindows {
  get(key: string | null): ChatWindow | undefined
  all(): readonly ChatWindow[]
}

interface WindowChatsHost extends Pick<Services, 'installed'> {
  readonly builtChats: BuiltChats
}

/** The chat of an app's window, whichever form that has. */
export class WindowChats {
  readonly #host: WindowChatsHost
  readonly #windows: ChatWindows

  constructor(host: WindowChatsHost, windows: ChatWindows) {
    this.#host = host
    this.#windows = windows
  }

  chatOn(key: string | null): boolean {
    const appWindow = this.#windows.get(key)
    if (appWindow?.form === 'built') return this.#host.builtChats.builtChatOn(appWindow.window)
    // A window that asks for a sign-in knows the app still, and its profile may know the person.
    const asksForSignIn = appWindow?.showing === 'signed-out' || this.#host.installed.signedOut()
    return appWindow?.opened?.chat?.on === true && !asksForSignIn
  }

  toggleChat(key: string): void {
    const appWindow = this.#windows.get(key)
    if (appWindow?.form === 'built') this.#host.builtChats.toggleBuiltChat(appWindow.window)
    else if (appWindow?.opened && this.chatOn(key)) appWindow.chat.toggle(appWindow.opened)
  }

  /** Whether something is written there that the person has not sent. */
  async holdsWords(key: string): Promise<boolean> {
    return (await this.panelOf(key)?.holdsWords()) === true
  }

  resetChat(key: string): void {
    this.panelOf(key)?.reset()
  }

  panelOf(key: string): ChatPanel | undefined {
    const appWindow = this.#windows.get(key)
    return appWindow?.form === 'built' ? this.#host.builtChats.panelOf(appWindow.window) : appWindow?.chat
  }

  /** The app whose page or chat this is. */
  keyOf(page: Page): string | null {
    const shows = this.#windows
      .all()
      .find((open) => open.page === page || (open.form === 'quick' && open.chat.owns(page)))
    return shows?.key ?? null
  }
}
