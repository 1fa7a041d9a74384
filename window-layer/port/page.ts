import type { Cancellable, Emits } from './events'
import type { ProcessEnd } from './process-end'
import type { Profile } from './profile'

/**
 * What may differ between pages. The rest cannot be switched off: every page is sandboxed, keeps the
 * same-origin policy, gets no permission and no new window, and never sees the bridge's world.
 */
export interface PagePreferences {
  /** The storage profile's name; without one, the default profile. */
  readonly profile?: string
  /** The file of the bridge script (see `BridgeWorld`), run in the top frame before the page's own scripts. */
  readonly bridge?: string
  readonly scripts?: boolean
  /** Pages of one profile that name the same group share one page process. */
  readonly processGroup?: string
  /** A page of boxes, text and pictures. It is drawn without the graphics card: sooner, and in a third less memory. */
  readonly plain?: boolean
  /**
   * A load ends with -7 when the server has not begun to respond by then. The engine waits for minutes. A form that is
   * sent has no such limit, since its server may need longer.
   */
  readonly respondsWithinMs?: number
}

/** The load was stopped, cancelled or replaced by another. */
export const LOAD_STOPPED = -3

export interface LoadFailure {
  /** -3 stopped, -7 timed out, -21 network changed, -100 to -199 network trouble; others are real errors. */
  readonly code: number
  readonly description: string
  readonly address: string
  readonly topFrame: boolean
}

/** What a failed `load` rejects with. */
export class LoadError extends Error {
  override readonly name = 'LoadError'
  readonly code: number

  constructor({ code, description, address }: LoadFailure) {
    super(`${description} (${code}) loading ${address}`)
    this.code = code
  }
}

export interface Navigation extends Cancellable {
  readonly address: string
  /** A server's redirect, also of a load that the main process began. */
  readonly redirect: boolean
}

export interface PageNavigation extends Navigation {
  /** It carries what somebody has typed into a form, and would not a second time. */
  readonly sendsForm: boolean
  /** A frame of another site leads the page there, and not the page itself. Redirects on the way change nothing of that. */
  readonly byFrame: boolean
  /** Of a redirect: the address that leads on to this one. Empty where that is not known. */
  readonly from: string
}

export interface FrameNavigation extends Navigation {
  /** What the frame shows now: empty or "about:…" while it has nothing of its own. */
  readonly showing: string
  /** Cancels, and has the frame show this markup (no scripts) instead. */
  cancelAndShow(markup: string): void
}

export interface KeyPress extends Cancellable {
  readonly type: 'keyDown' | 'keyUp'
  /** The key is being held down, and has been told before, perhaps in a window that it has closed. */
  readonly repeated: boolean
  /** As `KeyboardEvent.key`. */
  readonly key: string
  readonly control: boolean
  readonly meta: boolean
  readonly shift: boolean
  readonly alt: boolean
}

export type InputKind =
  | 'mouseDown'
  | 'mouseMove'
  | 'mouseWheel'
  | 'keyDown'
  | 'rawKeyDown'
  | 'char'
  | 'touchStart'
  | 'gestureScrollBegin'
  /** The press was where the thing comes from, which may be another program. */
  | 'drop'

export interface PageEvents {
  /** The top frame shows a new document (the engine's own error page does not count). */
  navigated: [address: string]
  /** The top frame's document is parsed; the engine's own error page counts. */
  'document-ready': []
  /** The top frame has finished loading. An HTTP error status is no failure. */
  loaded: []
  'load-failed': [failure: LoadFailure]
  /** The top frame's address changed without a load. */
  'address-changed': [address: string]
  /** The page, or a redirect, leads the top frame elsewhere. Cancelling leaves page and address alone. */
  'will-navigate': [navigation: PageNavigation]
  'frame-will-navigate': [navigation: FrameNavigation]
  /**
   * The page asked for a new window, and got none. `atPress`: it did so while it was being pressed, and not by a script
   * later on, which may be that of a frame.
   */
  'new-window': [address: string, atPress: boolean]
  /** A key, before page and menu see it. Cancelling keeps it from both. */
  key: [press: KeyPress]
  input: [kind: InputKind]
  focus: []
  blur: []
  'process-ended': [end: ProcessEnd]
  unresponsive: []
  /** Its profile was emptied, and it shows nothing any more. Nothing is being loaded there either. */
  emptied: []
  /** A script of the page closes it. */
  'closes-itself': [how: Cancellable]
  destroyed: []
}

/**
 * Our own pages are known here by `file:` addresses, whatever the engine serves them under. Once a
 * page is destroyed, loads and `evaluate` reject and everything else does nothing.
 */
export interface Page extends Emits<PageEvents> {
  readonly id: number
  readonly profile: Profile

  /**
   * Ends when the page has loaded; rejects with a `LoadError` when it has not. `respondsWithinMs` is for this load
   * alone, in place of the preference.
   */
  load(address: string, options?: Pick<PagePreferences, 'respondsWithinMs'>): Promise<void>
  /** Loads one of our own pages, from a folder that `OwnFiles.allow` was given. */
  loadFile(file: string, query?: Readonly<Record<string, string>>): Promise<void>
  stop(): void
  reload(options?: { readonly pastCache?: boolean }): void
  /**
   * Goes there as a link in the page does, and not as a load of ours: it is asked about, and servers see that another
   * page led there. `byFrame`: a frame may have wanted it.
   */
  follow(address: string, options?: { readonly byFrame?: boolean }): void
  /**
   * Whether the person has just pressed something in this very page, with its window in front. A press pays for one
   * act, so whoever is told of it has used it up. Ask before anything leaves the page or is taken from the person.
   */
  takePress(): Promise<boolean>
  /** Of the document it shows; empty before the first. */
  address(): string
  /** It shows a server's answer to a form. To reload it sends the form again, about which the person is asked. */
  answersForm(): boolean
  isLoading(): boolean
  /**
   * Runs an expression in the top frame and returns its value (awaited, as JSON carries it). The engine takes it for a press
   * of the person's, so what asks something of a stranger's page runs `apart` from its scripts, which could have changed
   * the functions that it calls.
   */
  evaluate(expression: string, where?: 'apart'): Promise<unknown>
  /** An event for the page's bridge. */
  send(channel: string, payload?: unknown): void
  /** Gives it the keyboard. Its window gives it back whenever it comes forward. */
  focus(): void
  isFocused(): boolean
  close(): void
  isDestroyed(): boolean
}
