import type { Bounds, Display, Size } from '../port/geometry'
import type { InputKind, KeyPress } from '../port/page'
import type { ProcessEnd } from '../port/process-end'
import type { LoadErrorName } from './load-errors'

export interface SystemState {
  /** The primary display first. */
  readonly displays: readonly Display[]
  readonly dark: boolean
  readonly textScale: number
  readonly online: boolean
  readonly notifications: boolean
  readonly menuBarHeight: number
}

export interface WindowState {
  readonly focused: boolean
  readonly minimized: boolean
  readonly maximized: boolean
  readonly fullScreen: boolean
}

export interface NavigationQuestion {
  readonly page: number
  readonly address: string
  readonly topFrame: boolean
  /** "desktop": a load that the desktop process began, asked about only for its headers. */
  readonly cause: 'desktop' | 'page' | 'redirect'
  /** Of the top frame. */
  readonly sendsForm?: boolean
  /** Of the top frame: it is not known to go there by itself. */
  readonly byFrame?: boolean
  /** Of the top frame: the step before, whose server leads on to this one. */
  readonly from?: string
  /** Of a frame: what it shows now. */
  readonly showing?: string
}

export type NavigationVerdict =
  | { readonly allowed: true; readonly headers: Readonly<Record<string, string>> }
  | { readonly allowed: false; readonly markup?: string }

export type OwnFileVerdict =
  | { readonly file: string; readonly headers: Readonly<Record<string, string>> }
  | { readonly status: number; readonly text: string }
  | { readonly error: LoadErrorName }

export interface KeyQuestion {
  readonly window: number
  /** The page that has the keyboard. */
  readonly page: number | null
  readonly press: Omit<KeyPress, 'cancel'>
  /** The page has seen this key and left it unused. */
  readonly unused: boolean
}

/** What the host may tell or ask the desktop process. Addresses are the engine's, not yet translated. */
export interface FromHost {
  ready(system: SystemState): void
  'system.changed'(system: SystemState): void
  'system.link'(content: { address: string }): void
  'system.dock-pressed'(content: null): void

  'window.geometry'(content: { window: number; bounds: Bounds; contentSize: Size; placement: number }): void
  'window.state'(content: { window: number; state: WindowState }): void
  'window.shown'(content: { window: number }): void
  'window.close-asked'(content: { window: number }): void
  /** Answers whether the key is taken, so that the page must not get it. */
  'window.key'(question: KeyQuestion): boolean
  'menu.pressed'(content: { action: string; window: number | null }): void

  'page.navigation'(question: NavigationQuestion): NavigationVerdict
  /** `load` is null for a load that no "page.load" began. */
  'page.load-started'(content: { page: number; load: number | null; sendsForm?: boolean }): void
  'page.navigated'(content: { page: number; address: string; answersForm?: boolean }): void
  'page.document-ready'(content: { page: number }): void
  /** `sameDocument`: only the fragment changed, and nothing was loaded. */
  'page.loaded'(content: { page: number; load: number | null; sameDocument?: boolean }): void
  'page.load-failed'(content: { page: number; load: number | null; code: number; address: string }): void
  'page.frame-failed'(content: { page: number; code: number; address: string }): void
  'page.address-changed'(content: { page: number; address: string }): void
  /** `atPress`: the press itself led there, and no script later on. */
  'page.new-window'(content: { page: number; address: string; atPress: boolean }): void
  'page.input'(content: { page: number; kind: InputKind }): void
  'page.focus'(content: { page: number; focused: boolean }): void
  /** A `FromBridge`, unless the page's process has been taken over. */
  'page.message'(content: { page: number; message: unknown }): void
  'page.process-ended'(content: { page: number; end: ProcessEnd }): void
  'page.unresponsive'(content: { page: number }): void
  'page.close-asked'(content: { page: number }): void

  'own-file.request'(content: { address: string; page: number | null }): OwnFileVerdict
}
