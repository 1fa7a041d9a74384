import type { Bounds } from '@quendal/window-layer/port'
import { parseAddress } from '../places'
import type { Pointer } from '../pointer'
import type { Opened } from '../published-apps'

export const MISSING_APP_NAME = 'App not available'

export interface InstalledEntry {
  readonly key: string
  /** With the form that the app was last opened in. */
  readonly pointer: Pointer
  /** Stays true for a window that was open when the application quit. */
  readonly open: boolean
  readonly name?: string
  /** The app as it was last published; it stands in when a later read fails. */
  readonly answer?: Opened
  /** The file of the app's picture. */
  readonly icon?: string
  readonly bounds?: Bounds
  /** Set when the platform says that there is no such app, before the app has got a name. */
  readonly missing?: true
}

/** An app that the platform no longer has and that never got a name. The next start forgets it. */
export function isDeadEntry(app: InstalledEntry): boolean {
  return app.missing === true && !app.name && !app.answer?.name
}

/** The name that a person sees, never the key. `missing`: the platform said in this run that the app is not there. */
export function shownName(app: InstalledEntry, missing: boolean): string {
  const name = app.name || app.answer?.name
  if (name) return name
  // They are left as they were read, so one of a damaged file may have no pointer.
  if (app.pointer?.kind === 'site') return parseAddress(app.pointer.origin)?.host ?? 'App'
  return missing ? MISSING_APP_NAME : 'App'
}
