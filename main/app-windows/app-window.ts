import type { ChatPanel } from '../chat'
import { isInside } from '../places'
import type { AppPointer, Pointer } from '../pointer'
import type { Opened } from '../published-apps'
import type { ScreenPlace } from '../screens'
import type { Strip } from '../strip'

/** Its `page` is the view under the strip: the app's page, or one of our screens in its place. */
interface Layers extends ScreenPlace {
  readonly key: string
  /** Null in a stamped build. */
  readonly strip: Strip | null
}

/** An open window that shows the platform's own pages. */
export interface QuickWindow extends Layers {
  readonly form: 'quick'
  readonly pointer: Pointer
  readonly chat: ChatPanel
  /** How the app is published; null until that was first read. Until then the page has no places. */
  opened: Opened | null
  /** The address that the page reached or failed at, or is to load next. Null: the app's start page has to be looked up first. */
  lastAddress: string | null
  lookedAt: number
  /** Whether the person has used what the page shows, even while some of it was still on its way. */
  used: boolean
  /** Whether the app was published anew while the page was in use. */
  updated: boolean
}

/** An open window whose page is drawn from files on this computer. */
export interface BuiltWindow extends Layers {
  readonly form: 'built'
  readonly pointer: AppPointer
  /** How the app is published; null until its page has been told. Until then there is no app to draw again. */
  opened: Opened | null
  /** Draws the app, and ends when its page has loaded. */
  readonly drawApp: (published: Opened) => Promise<void>
  /** The page asks for a sign-in and shows nothing else. */
  readonly askForSignIn: () => void
  /** The page says that there is no connection. */
  readonly showOffline: () => void
}

export type AppWindow = QuickWindow | BuiltWindow

/** A company site signs in through one of its company's apps. */
export function signInAppOf({ pointer, opened }: AppWindow): string | null {
  return pointer.kind === 'app' ? pointer.app : (opened?.signInApp ?? null)
}

/** Its next load begins at the app's start page. */
export function backToStart(appWindow: QuickWindow): void {
  appWindow.lastAddress = appWindow.opened?.start ?? null
}

/** The app has been published elsewhere since. By now its old address may be somebody else's. */
export function hasMoved({ lastAddress, opened }: QuickWindow): boolean {
  return lastAddress !== null && opened !== null && !isInside(lastAddress, opened.places)
}

export function setUpdated(appWindow: QuickWindow, updated: boolean): void {
  if (appWindow.updated === updated) return
  appWindow.updated = updated
  appWindow.strip?.changed()
}
