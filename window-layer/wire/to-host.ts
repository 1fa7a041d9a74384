import type { Bounds, Size } from '../port/geometry'
import type { MenuItem } from '../port/menu'
import type { Cookie } from '../port/profile'
import type { MessageDialog } from '../port/system'
import type { Boxed, ToBridge } from './bridge'

/** Sent with each use, so that the host makes a profile only when something needs it. An emptied one has another name and folder. */
export interface ProfilePlace {
  readonly name: string
  /** Null: it lives in memory. */
  readonly folder: string | null
  readonly sandbox: boolean
}

export interface PageMaking {
  readonly page: number
  readonly profile: ProfilePlace
  /** A window's own page costs nothing until it is used. */
  readonly kind: 'own' | 'view' | 'unseen'
  readonly bridge?: string
  readonly scripts: boolean
  readonly processGroup?: string
  readonly plain?: boolean
  readonly zoom: number
}

export interface WindowMaking {
  readonly window: number
  readonly page: number
  readonly title: string
  /** Without bounds the window is centred, at `contentSize`. */
  readonly bounds?: Bounds
  readonly contentSize: Size
  readonly minimumSize?: Size
  readonly taskbarId?: string
}

export interface Keys {
  /** As `KeyboardEvent.key`, letters in lower case. */
  readonly key: string
  readonly control: boolean
  readonly meta: boolean
  readonly shift: boolean
  readonly alt: boolean
}

/** A row as it is drawn. The host only shows shortcuts: the desktop process sees every key and acts on them. */
export interface ShownItem extends Pick<MenuItem, 'checked' | 'icon'> {
  /** What a press names. */
  readonly action: string
  readonly label: string
  readonly enabled: boolean
  readonly keys?: Keys
  readonly submenu?: readonly ShownRow[]
}

export type ShownRow = ShownItem | 'separator'

/** The key is in base64. "locked": there is a keyring, which the person has left locked. */
export type KeyringAnswer = { readonly key: string } | 'locked' | 'none'

export type WindowCommand = 'show' | 'focus' | 'minimize' | 'restore' | 'raise' | 'full-screen' | 'destroy'

export type EditCommand = 'Undo' | 'Redo' | 'Cut' | 'Copy' | 'Paste' | 'Delete' | 'SelectAll'

/** A service that answers nobody who doesn't say where they come from. */
export interface NamesItself {
  /** How the service's addresses begin. */
  readonly to: string
  /** What its requests bring along as their referrer. */
  readonly as: string
}

export interface StartSettings {
  readonly developerTools: boolean
  /** The PEM text of the certificate that `*.localhost` servers may show. */
  readonly localCertificate: string | null
  readonly namesItself: NamesItself | null
}

/** What the desktop process may ask of the host. A message for a window or page that is gone does nothing. */
export interface ToHost {
  start(settings: StartSettings): void

  'window.create'(making: WindowMaking): void
  'window.command'(content: { window: number; command: WindowCommand }): void
  'window.dress'(content: { window: number; title?: string; iconFile?: string; background?: string }): void
  /** `placement` counts these messages, and comes back with each report of the window's geometry. */
  'window.place'(content: { window: number; bounds: Bounds; placement: number }): void
  /** The pages of its views, from the bottom up. */
  'window.stack'(content: { window: number; pages: readonly number[] }): void

  'page.create'(making: PageMaking): void
  'page.place'(content: { page: number; bounds: Bounds }): void
  'page.background'(content: { page: number; color: string }): void
  /** `load` comes back with the end of this load. */
  'page.load'(content: { page: number; load: number; address: string }): void
  /** Shows markup in place of an address that failed. It tells nothing but "page.document-ready". */
  'page.show-error'(content: { page: number; address: string; markup: string }): void
  'page.stop'(content: { page: number }): void
  'page.reload'(content: { page: number; pastCache: boolean }): void
  'page.evaluate'(content: { page: number; expression: string; apart: boolean }): Boxed
  'page.deliver'(content: { page: number; message: ToBridge }): void
  'page.focus'(content: { page: number }): void
  /** `keyUnused`: it comes of a key that the page has had, and made no use of. */
  'page.edit'(content: { page: number; command: EditCommand; keyUnused: boolean }): void
  'page.zoom'(content: { page: number; factor: number }): void
  'page.developer-tools'(content: { page: number }): void
  /** The page leads itself there, as if it had a link to it. */
  'page.follow'(content: { page: number; address: string; byFrame: boolean }): void
  /** Answers whether the person has just pressed something in the page, which then has paid for one act. */
  'page.take-press'(content: { page: number }): boolean
  /** Asks the page itself, and then the person if it holds on, as while it is saving, unless that may be lost. */
  'page.may-close'(content: { page: number; mayLose: boolean }): boolean
  /** The page goes on in an emptied profile, and shows nothing there. */
  'page.begin-anew'(content: { page: number; profile: ProfilePlace }): void
  'page.close'(content: { page: number }): void

  'cookies.get'(content: { profile: ProfilePlace; address: string }): readonly Cookie[]
  /** Stores `Set-Cookie` lines as if the address had sent them, and answers whether all were taken. */
  'cookies.store'(content: { profile: ProfilePlace; address: string; lines: readonly string[] }): boolean
  'cookies.remove'(content: { profile: ProfilePlace; address: string; name: string }): void
  'cookies.flush'(content: { profile: ProfilePlace }): void
  'profile.warm'(content: { profile: ProfilePlace }): void
  /** Nobody uses it any more. Its folder can then be deleted. */
  'profile.release'(content: { profile: ProfilePlace }): void
  /** Like a release, but cookies without a date stay. Answers whether the profile's file can now tell all cookies. */
  'profile.rest'(content: { profile: ProfilePlace }): boolean

  /** Answers once the markup has loaded. */
  'drawing.open'(content: { drawing: number; markup: string; size: Size; sandbox: boolean }): void
  /** The next paint, as a PNG in base64. Null stands for the one before it, so that a still picture crosses once. */
  'drawing.paint'(content: { drawing: number }): string | null
  'drawing.close'(content: { drawing: number }): void

  'menu.set'(content: { rows: readonly ShownRow[] }): void
  /** Answers the button pressed, or null when the dialog was closed. Only one with an id can be closed from here. */
  'dialog.show'(
    content: Omit<MessageDialog, 'parent' | 'cancelButton' | 'signal'> & {
      id?: number
      buttons: readonly string[]
      parent?: number
    },
  ): number | null
  'dialog.close'(content: { id: number }): void
  'clipboard.read'(content: null): string
  'clipboard.write'(content: { text: string }): void
  'notification.show'(content: { title: string; body: string }): void
  /** The sealing key, made if there is none yet. */
  'keyring.key'(content: null): KeyringAnswer
  'system.open'(content: { address: string }): void
  /** False when files are still being saved, and the person would rather have those. */
  'system.may-quit'(content: null): boolean
  'system.register-scheme'(content: { scheme: string; command: readonly string[] }): void
}
