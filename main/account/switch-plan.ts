import { inYourApps, type ListedApp } from '../app-list'
import type { InstalledApps } from '../installed-apps'
import { appKey } from '../pointer'

interface Installation {
  readonly keys: readonly string[]
  /** Who added each app that was added while a switch was held. */
  readonly adders: ReadonlyMap<string, string>
}

export const installationOf = (installed: InstalledApps): Installation => ({
  keys: installed.all().map(({ key }) => key),
  adders: installed.addedWhileHeld(),
})

interface SwitchPlan {
  /** The keys that are the new person's, whether installed or only listed. */
  readonly keep: ReadonlySet<string>
  /** These stay only because nobody can tell whose they were, so they are signed out. */
  readonly unchecked: readonly string[]
  readonly remove: readonly string[]
}

/** All that is installed, but for what this person added while their switch was held. */
export function heldFrom(person: string, { keys, adders }: Installation): string[] {
  return keys.filter((key) => adders.get(key) !== person)
}

export function addedByOthers(person: string, { adders }: Installation): string[] {
  return [...adders].flatMap(([key, adder]) => (adder === person ? [] : [key]))
}

/** What becomes of the installed apps when this person, with this list, takes them over. */
export function switchPlan(
  person: string,
  list: readonly ListedApp[],
  ownerUnknown: boolean,
  installation: Installation,
): SwitchPlan {
  const { keys, adders } = installation
  const others = addedByOthers(person, installation)
  const listed = list.flatMap((row) => (inYourApps(row) && !others.includes(appKey(row.id)) ? [appKey(row.id)] : []))
  const unchecked = ownerUnknown ? keys.filter((key) => !adders.has(key) && !listed.includes(key)) : []
  const theirs = keys.filter((key) => adders.get(key) === person)
  const keep = new Set([...listed, ...unchecked, ...theirs])
  return { keep, unchecked, remove: keys.filter((key) => !keep.has(key)) }
}
