import { isPlainRecord } from '@quendal/kit/unknown-value'
import type { SettingsData } from './front-matter'

const settingKey = (name: string) => name.replace(/[-_\s]+/g, '').toLowerCase()

const keysOf = (data: unknown) =>
  isPlainRecord(data) ? Object.entries(data).map(([name, value]) => [settingKey(name), value] as const) : []

/** The settings by their plain names, with those of the groups `page`, `print`, `document` and `layout`. */
export function settingKeyMap(data: SettingsData): ReadonlyMap<string, unknown> {
  const settings = new Map<string, unknown>(keysOf(data))
  const groups = ['print', 'document', 'layout'].map((name) => keysOf(settings.get(name)))
  // A setting outside of the group `page` wins over the one in it, with or without "page" before its name.
  const ofPage = keysOf(settings.get('page')).filter(([key]) => !settings.has(key))
  for (const [key, value] of ofPage) {
    settings.set(key, value)
    if (!settings.has(`page${key}`)) settings.set(`page${key}`, value)
  }
  for (const [key, value] of groups.flat()) settings.set(key, value)
  return settings
}

/** The first of these settings that is given, even if it is empty; nothing when none is. */
export function firstSetting(settings: ReadonlyMap<string, unknown>, ...keys: readonly string[]): unknown {
  const key = keys.find((name) => settings.has(name))
  return key === undefined ? undefined : settings.get(key)
}
