import type { Emits } from './events'
import type { DesktopWindow } from './window'

/** Rows and menus that the layer carries out itself, with the system's own words and keys unless others are given. */
export type MenuRole =
  | 'app-menu'
  | 'edit-menu'
  | 'window-menu'
  | 'help-menu'
  | 'about'
  | 'services'
  | 'hide'
  | 'hide-others'
  | 'unhide'
  | 'close'
  | 'quit'
  | 'minimize'
  | 'reset-zoom'
  | 'zoom-in'
  | 'zoom-out'
  | 'full-screen'
  | 'developer-tools'

/** Plain data, so that two menus can be compared. */
export interface MenuItem {
  readonly id?: string
  readonly label?: string
  readonly role?: MenuRole
  /** Such as "CmdOrCtrl+Shift+R". It also works while the row is hidden, but not while it is greyed. */
  readonly shortcut?: string
  /** Given (true or false), the row has a tick box. A press does not change it. */
  readonly checked?: boolean
  readonly enabled?: boolean
  readonly visible?: boolean
  /** A PNG in base64, 16 points wide at its scale factor. */
  readonly icon?: { readonly png: string; readonly scaleFactor: number }
  readonly submenu?: readonly MenuRow[]
}

export type MenuRow = MenuItem | 'separator'

export interface MenuEvents {
  pressed: [id: string, window: DesktopWindow | null]
}

export interface Menus extends Emits<MenuEvents> {
  setApplicationMenu(rows: readonly MenuRow[]): void
  /** macOS only; nothing elsewhere. */
  setDockMenu(rows: readonly MenuRow[]): void
}
