import type { Cancellable, Emits } from './events'
import type { ProcessEnd } from './process-end'
import type { DesktopWindow } from './window'

export interface Quit extends Cancellable {
  /** When the person asked for it, by the layer's clock. Since then the pages were asked whether they can be closed. */
  readonly askedAt: number
}

export interface AppEvents {
  /**
   * Another copy was started on this data folder. These are its arguments. Cancelling keeps them from this copy: the
   * other one then waits until this one has ended, and starts in its place.
   */
  'second-start': [args: readonly string[], handOver: Cancellable]
  /** The system opens a link with this application. It may come before `whenReady`. */
  link: [address: string]
  /** Cancelling stops the quit; the event comes again at the next `quit`. */
  'before-quit': [quit: Quit]
  /** The quit goes on and all windows are closed: the last moment for work that ends at once. */
  'will-quit': []
  'window-created': [window: DesktopWindow]
  'window-focused': [window: DesktopWindow]
  /** The process lives on unless it is told to quit. Not told while quitting, nor for windows that were lost. */
  'all-windows-closed': []
  /** macOS only. */
  'dock-pressed': [anyWindowVisible: boolean]
  'child-process-ended': [end: ProcessEnd & { readonly type: string }]
  /**
   * The window process died. Told while the windows still count as open, so that a listener can note
   * them; then each page is "destroyed" and each window "closed". Memory profiles are empty again.
   */
  'windows-lost': []
  /** After "windows-lost": a new window process stands, and windows can be opened again. */
  'windows-possible': []
  'theme-changed': []
}

export interface App extends Emits<AppEvents> {
  readonly name: string
  readonly version: string
  readonly packaged: boolean
  readonly system: NodeJS.Platform
  /** The program to run to start this copy. Unpackaged it is Node, and `folder` is its argument. */
  readonly executable: string
  /** The project's folder, or the folder of a packaged copy. */
  readonly folder: string
  readonly resourcesFolder: string
  /** Where the system keeps the data of all applications. */
  readonly appDataFolder: string
  /** The command line after the program (and after `folder`). */
  readonly args: readonly string[]

  dataFolder(): string
  /** Only before the lock is taken or any profile is used. */
  setDataFolder(folder: string): void
  /** Only before the first profile is used. Known: "no-sandbox", "password-store". */
  addSwitch(name: string, value?: string): void

  /** The lock belongs to the data folder. Returns false when another copy has it, which has then taken `args`. */
  takeSingleInstanceLock(): Promise<boolean>
  registerLinkScheme(scheme: string): Promise<void>

  isReady(): boolean
  whenReady(): Promise<void>
  /**
   * To be asked before a person's press ends the application, and with it whatever file they are still saving. The menu asks
   * by itself.
   */
  mayQuit(): Promise<boolean>
  /** Tells "before-quit", closes every window, tells "will-quit" and ends the process. */
  quit(): void
  /** Ends the process at once, telling nobody. */
  exit(status: number): void
  /** Brings the application over other programs, where the system lets it (macOS). */
  comeToFront(): void
  /** macOS only; nothing elsewhere. */
  setDockIcon(file: string): void

  /** Opens an address in the system browser or mail program; rejects when there is none. */
  openExternal(address: string): Promise<void>
  isOnline(): boolean
  isDark(): boolean
  /** Above 1 on a desktop with large text: how many of a window's pixels one pixel of a page takes. */
  textScale(): number
}
