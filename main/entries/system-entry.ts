import { rmSync } from 'node:fs'
import { desktopEntryFile, writeDesktopEntry } from './desktop-entry'
import type { EntryApp } from './entry-app'
import type { EntryHost } from './entry-host'
import { removeStartMenuShortcuts, writeStartMenuShortcut } from './shortcut'

/** Answers the file written; null on a system without entries. */
export function writeEntry(host: EntryHost, app: EntryApp, fallbackIcon: string): string | null {
  if (host.platform === 'linux') return writeDesktopEntry(host, app, fallbackIcon)
  return host.platform === 'win32' ? writeStartMenuShortcut(host, app) : null
}

export function removeEntry(host: EntryHost, app: Pick<EntryApp, 'key' | 'name'>): void {
  if (host.platform === 'linux') rmSync(desktopEntryFile(host, app.key), { force: true })
  if (host.platform === 'win32') removeStartMenuShortcuts(host, app)
}
