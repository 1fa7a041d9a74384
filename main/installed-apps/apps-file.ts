import { elementsOf, fieldsOf, filledText } from '../outside-values'
import { type InstalledEntry, isDeadEntry } from './entry'

/** All that stands in `apps.json`. */
export interface StoredApps {
  apps: readonly InstalledEntry[]
  /** The key of the app that was in front last. */
  last: string | null
  dockIcons: boolean
  signedOut: boolean
  /** The keys whose Keep in Dock is off. */
  dockOff: Set<string>
  /** Whose the apps are. */
  person: string | null
  /** Who added each app that was added while an account switch was held. */
  heldAdded: Map<string, string>
  ownerUnknown: boolean
}

export function noApps(): StoredApps {
  return storedFrom({})
}

/** Throws for a file that has to count as unreadable. */
export function parseAppsFile(text: string): StoredApps {
  const json: unknown = JSON.parse(text)
  if (json === null) throw new Error('the file holds null')
  return storedFrom(json)
}

function storedFrom(json: unknown): StoredApps {
  const file = fieldsOf(json)
  const stored = elementsOf(file.apps)
  if (stored.includes(null)) throw new Error('an installed app is null')
  const apps = (stored as readonly InstalledEntry[]).filter((app) => !isDeadEntry(app))
  const person = filledText(file.person)
  const adders = Object.entries(fieldsOf(file.held_added))
  return {
    apps,
    last: typeof file.last === 'string' && apps.some(({ key }) => key === file.last) ? file.last : null,
    dockIcons: file.dock_icons !== false,
    signedOut: file.signed_out === true,
    dockOff: new Set(elementsOf(file.dock_off).filter((key) => typeof key === 'string')),
    person,
    heldAdded: new Map(adders.filter((pair): pair is [string, string] => filledText(pair[1]) !== null)),
    ownerUnknown: file.owner_unknown === true && person === null,
  }
}

/** Every key but `apps` is written only when it differs from its default. */
export function appsFileText(stored: StoredApps): string {
  const file = {
    apps: stored.apps,
    // An app that was removed must not be named here either.
    ...(stored.apps.some(({ key }) => key === stored.last) && { last: stored.last }),
    ...(!stored.dockIcons && { dock_icons: false }),
    ...(stored.signedOut && { signed_out: true }),
    ...(stored.dockOff.size > 0 && { dock_off: [...stored.dockOff] }),
    ...(stored.person !== null && { person: stored.person }),
    ...(stored.heldAdded.size > 0 && { held_added: Object.fromEntries(stored.heldAdded) }),
    ...(stored.ownerUnknown && { owner_unknown: true }),
  }
  return JSON.stringify(file, null, 2)
}
