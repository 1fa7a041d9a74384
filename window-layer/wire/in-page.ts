// What the host and its scripts inside pages say to each other.
import type { PrintPaper } from '../../shared/kit/copies-files-links/print-paper'
import type { FromBridge, ToBridge } from './bridge'

/** The script world that pages cannot see, and the name of the message handler in it. */
export const WORLD = 'orvek'

/** Sent just before the engine asks about a navigation, which it does without saying whose it is. */
export interface NavigationHint {
  readonly address: string
  readonly topFrame: boolean
  /** A frame of another site leads the top frame there. */
  readonly byFrame?: boolean
  readonly showing: string
  /** A download, or a step within the document: nothing new will be shown. */
  readonly staysHere: boolean
}

export interface MadeKey {
  readonly key: string
  readonly code: string
  readonly keyCode: number
  readonly ctrlKey?: boolean
  readonly shiftKey?: boolean
}

export type PageReport =
  | { readonly about: 'navigation'; readonly hint: NavigationHint }
  | { readonly about: 'document-ready' }
  /** A key has pressed something, rather than been typed. */
  | { readonly about: 'press' }
  /** The person has pressed Alt with an arrow, of which the page makes no use. */
  | { readonly about: 'history-step'; readonly direction: 'back' | 'forward' }
  /** Which pictures the page's frames may show, as JSON. */
  | { readonly about: 'fence'; readonly frames: string }
  | { readonly about: 'print-paper'; readonly paper: PrintPaper }
  /** What a live region of the page says, told only while a screen reader runs. */
  | { readonly about: 'message'; readonly text: string }
  | { readonly about: 'bridge'; readonly message: FromBridge }

/** The global functions of that world in the top frame, which the host calls. */
export interface WorldCalls {
  deliver(message: ToBridge): void
  /** What the page has asked for its frames holds from now on. */
  tellFenced(frames: string): void
  /** What the frame that is about to load the address shows now; null when the page has no frames at all. */
  frameShowing(address: string): string | null
  /** Whether the element of a frame names the address. */
  hasFrameFor(address: string): boolean
  showInFrame(content: { address: string; markup: string }): void
  /** Whether the server has yet to answer the form that the page has sent last. */
  awaitAnswer(isAwaited: boolean): void
  /** Goes there as a link of the page does. */
  follow(address: string, byFrame: boolean): void
  walkHistory(steps: number): void
  /** Tab has brought the keyboard from another view: the page's first stop gets it, or its last. */
  enterByTab(backwards: boolean): void
  /** Gives the key to whatever has the keyboard. Returns whether the page has made use of it. */
  pressKey(key: MadeKey): boolean
  /** Has the screen reader say where the keyboard is. Only there while one runs. */
  sayPlace(): void
  /** Has the screen reader say once more what the page's status is. Only there while one runs. */
  sayStatus(): void
}
