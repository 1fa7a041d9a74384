import type { Emits } from './events'
import type { Bounds, Size } from './geometry'
import type { Page, PagePreferences } from './page'

export interface WindowOptions {
  readonly title: string
  /** The outer bounds. Without them the window is centred, at `contentSize`. */
  readonly bounds?: Bounds
  readonly contentSize?: Size
  readonly minimumSize?: Size
  /** "#rrggbb": what shows before any page has drawn. */
  readonly background?: string
  readonly iconFile?: string
  /** The window class or application id under which the desktop groups this window. */
  readonly taskbarId?: string
  /** macOS only: the page reaches under the title bar. */
  readonly hiddenTitleBar?: boolean
  /** Of the window's own page. It costs nothing until something is loaded into it. */
  readonly page?: PagePreferences
}

export interface WindowEvents {
  /** The window's own page has its first picture. */
  'ready-to-show': []
  focus: []
  blur: []
  shown: []
  restored: []
  moved: []
  resized: []
  /** `destroy` skips it. */
  closing: []
  closed: []
}

/**
 * A window counts from the moment it is asked for, and is made hidden. Its state is known at once in the desktop
 * process. Once it is destroyed, every operation does nothing.
 */
export interface DesktopWindow extends Emits<WindowEvents> {
  readonly id: number
  /** The window's own page, under its views. It ends with the window; the pages of views do not. */
  readonly page: Page

  show(): void
  focus(): void
  minimize(): void
  restore(): void
  moveToTop(): void
  /**
   * To be asked before a person's press closes it. A page that is still saving may hold on, and then the person has
   * decided. The title bar and the menu ask by themselves.
   *
   * With `mayLose` the person has decided already that what is unsaved may be lost: pages get a moment to save it, and
   * nobody is asked.
   */
  mayClose(mayLose?: boolean): Promise<boolean>
  /** Tells "closing", then "closed". */
  close(): void
  destroy(): void

  isVisible(): boolean
  isMinimized(): boolean
  isFullScreen(): boolean
  isFocused(): boolean
  isDestroyed(): boolean

  title(): string
  /** No page can change the title. */
  setTitle(title: string): void
  setIcon(file: string): void
  setBackground(color: string): void
  bounds(): Bounds
  /** The bounds it has when it is neither maximised nor full screen. */
  normalBounds(): Bounds
  setBounds(bounds: Bounds): void
  /** The room for pages: without title bar and menu bar. */
  contentSize(): Size

  /** The view added last lies on top; adding one again raises it. */
  addView(view: View): void
  /** The view's page lives on. */
  removeView(view: View): void
  /** From the bottom up. */
  views(): readonly View[]
}

/** A page that can be laid over a window. Whoever makes a view closes its page. */
export interface View {
  readonly page: Page
  bounds(): Bounds
  setBounds(bounds: Bounds): void
  /** "#rrggbb", or "#00000000" to let what lies below show through. */
  setBackground(color: string): void
}

export interface Windows {
  create(options: WindowOptions): DesktopWindow
  createView(preferences: PagePreferences): View
  /** A page in no window, which loads and runs like a shown one. Whoever makes it closes it. */
  createUnseenPage(preferences: PagePreferences): Page
  /** The live windows, oldest first. */
  all(): readonly DesktopWindow[]
  focused(): DesktopWindow | null
}
