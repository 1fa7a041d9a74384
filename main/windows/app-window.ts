import type { ScreenName } from '@quendal/bridges/contract'
import type { DesktopWindow, Page } from '@quendal/window-layer/port'
import type { Opened } from '../answers'
import type { ChatPanel } from '../chat'
import type { AppPointer, Pointer } from '../pointer'
import type { Strip } from '../strip'

interface Layers {
  readonly key: string
  readonly window: DesktopWindow
  /** The view under the strip: the app's page, or one of our screens in its place. */
  readonly page: Page
  /** Null in a stamped build. */
  readonly strip: Strip | null
}

/** An open window that shows the platform's own pages. */
export interface QuickWindow extends Layers {
  readonly form: 'quick'
  readonly pointer: Pointer
  readonly chat: ChatPanel
  /** Null until the first answer. Until then the page has no places. */
  opened: Opened | null
  /** The address that the page reached or failed at, or is to load next. Null: the answer is to be read first. */
  lastAddress: string | null
  showing: 'app' | ScreenName
  /** Counts what the page was told to show, so that a load that was overtaken while it waited can tell. */
  turn: number
  lookedAt: number
  /** The person has used the page since it last finished loading. */
  used: boolean
  /** A newer revision arrived while it was in use. */
  updated: boolean
  /** Set while the offline screen waits for the network. */
  stopWatchingOnline: (() => void) | null
}

/** An open window whose page is drawn from files on this computer. It has no screens of ours. */
export interface BuiltWindow extends Layers {
  readonly form: 'built'
  readonly pointer: AppPointer
}

export type AppWindow = QuickWindow | BuiltWindow

/** A company site signs in through one of its company's apps. */
export function signInAppOf({ pointer, opened }: QuickWindow): string | null {
  return pointer.kind === 'app' ? pointer.app : (opened?.signInApp ?? null)
}

/** Its next load begins at the app's start page. */
export function backToStart(entry: QuickWindow): void {
  entry.lastAddress = entry.opened?.start ?? null
}

export function setUpdated(entry: QuickWindow, updated: boolean): void {
  if (entry.updated === updated) return
  entry.updated = updated
  entry.strip?.changed()
}
