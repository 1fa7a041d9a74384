// The one interface between the desktop process and the system. Nothing above it knows the engine.
export type { App, AppEvents, Quit } from './app'
export type { BridgeMethod, BridgeWorld } from './bridge-world'
export type { Channels } from './channels'
export { type CancelTimer, type Clock, systemClock } from './clock'
export type { Cancellable, Emits, Unlisten } from './events'
export type { Bounds, Display, Displays, Size } from './geometry'
export type { WindowLayer } from './layer'
export type { MenuEvents, MenuItem, MenuRole, MenuRow, Menus } from './menu'
export type { OwnFileAnswer, OwnFileRequest, OwnFiles } from './own-files'
export {
  type FrameNavigation,
  type InputKind,
  type KeyPress,
  LOAD_STOPPED,
  LoadError,
  type LoadFailure,
  type Page,
  type PageEvents,
  type PageNavigation,
  type PagePreferences,
} from './page'
export type { Drawing, DrawOffScreen, Picture, Pictures } from './pictures'
export type { ProcessEnd } from './process-end'
export type { Cookie, CookieJar, NewCookie, PageRequest, Profile, ProfileRequest, SameSite } from './profile'
export type { Cipher, Clipboard, Dialogs, MessageDialog, Notifications, Shortcut, Shortcuts } from './system'
export type {
  InstallOptions,
  InstallOutcome,
  ReleaseDescription,
  UpdateCheck,
  UpdateEngine,
  UpdateEvents,
} from './updates'
export type { DesktopWindow, View, WindowEvents, WindowOptions, Windows } from './window'
