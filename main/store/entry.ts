import type { Bounds } from '@quendal/window-layer/port'
import type { Opened } from '../answers'
import { parseAddress } from '../places'
import type { Pointer } from '../pointer'

export const MISSING_APP_NAME = 'App not available'

export interface InstalledEntry {
  readonly key: string
  /** With the form that the app was last opened in. */
  readonly pointer: Pointer
  /** Stays true for a window that was open when the application quit. */
  readonly open: boolean
  readonly name?: string
  /** The last published answer; it stands in when a later read fails. */
  readonly answer?: Opened
  /** The file of the app's kept picture. */
  readonly icon?: string
  readonly bounds?: Bounds
  /** The platform said that the app is not there while it had no name. */
  readonly missing?: true
}

/** Gone before any name was known: nothing of it is worth a restart. */
export function isDeadEntry(entry: InstalledEntry): boolean {
  return entry.missing === true && !entry.name && !entry.answer?.name
}

/** The name that a person sees, never the key. `missing`: the platform said in this run that the app is not there. */
export function shownName(entry: InstalledEntry, missing: boolean): string {
  const name = entry.name || entry.answer?.name
  if (name) return name
  // Entries are kept as they were read, so one of a damaged file may have no pointer.
  if (entry.pointer?.kind === 'site') return parseAddress(entry.pointer.origin)?.host ?? 'App'
  return missing ? MISSING_APP_NAME : 'App'
}
