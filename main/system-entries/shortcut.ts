import { existsSync, mkdirSync, readdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { freeFile } from '../free-file'
import { appIdFor, linkFor } from '../pointer'
import type { EntryApp } from './entry-app'
import type { EntryHost } from './entry-host'

type Named = Pick<EntryApp, 'key' | 'name'>

export function safeFileName(name: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: Windows allows none of them in a file's name.
  const allowed = name.replace(/[<>:"/\\|?*\u0000-\u001f]/g, ' ')
  return allowed.trim().slice(0, 80) || 'App'
}

export function writeStartMenuShortcut(host: EntryHost, app: EntryApp): string {
  if (!host.writeShortcut) throw new Error('company-app: no shortcut writer on Windows')
  mkdirSync(host.windowsPrograms, { recursive: true })
  const file = shortcutFile(host, app)
  const [target, ...args] = host.program
  const written = host.writeShortcut(file, {
    target,
    args: [...args.map((arg) => `"${arg}"`), linkFor(app.pointer)].join(' '),
    description: app.name,
    ...(app.iconFile && { icon: app.iconFile, iconIndex: 0 }),
    appUserModelId: appIdFor(host.bundleId, app.key),
  })
  if (!written) throw new Error(`company-app: Windows refused the shortcut ${file}`)
  for (const own of ownShortcuts(host, app.key)) {
    // To Windows "notes.lnk" and "Notes.lnk" are one file, and it keeps the older spelling.
    if (own.toLowerCase() !== file.toLowerCase()) rmSync(own, { force: true })
  }
  return file
}

export function removeStartMenuShortcuts(host: EntryHost, app: Named): void {
  const files = host.readShortcut ? ownShortcuts(host, app.key) : [shortcutFile(host, app)]
  for (const file of files) rmSync(file, { force: true })
}

/** The Start menu's shortcuts that carry the app's identity, whatever their names. */
function ownShortcuts(host: EntryHost, key: string): string[] {
  if (!existsSync(host.windowsPrograms)) return []
  return readdirSync(host.windowsPrograms)
    .filter((name) => /\.lnk$/i.test(name))
    .map((name) => join(host.windowsPrograms, name))
    .filter((file) => isOwn(host, file, key))
}

/** Another app's name can give the same file name, and another program's shortcut can have it already. */
function shortcutFile(host: EntryHost, { key, name }: Named): string {
  const isTaken = (file: string) => host.readShortcut !== undefined && existsSync(file) && !isOwn(host, file, key)
  return freeFile(host.windowsPrograms, safeFileName(name), '.lnk', isTaken)
}

function isOwn(host: EntryHost, file: string, key: string): boolean {
  try {
    return host.readShortcut?.(file).appUserModelId === appIdFor(host.bundleId, key)
  } catch {
    // What cannot be read as a shortcut is not one of ours.
    return false
  }
}

const HEADER_BYTES = 22

/** A Windows icon file that holds the one PNG as it is. */
export function icoFromPng(png: Uint8Array): Uint8Array {
  const bytes = Buffer.from(png)
  // A side has one byte, in which 0 stands for 256 or more.
  const sideAt = (offset: number) => {
    const side = bytes.length < 24 ? 0 : bytes.readUInt32BE(offset)
    return side < 256 ? side : 0
  }
  const header = Buffer.alloc(HEADER_BYTES)
  header.writeUInt16LE(1, 2) // an icon, not a cursor
  header.writeUInt16LE(1, 4) // pictures
  header.writeUInt8(sideAt(16), 6)
  header.writeUInt8(sideAt(20), 7)
  header.writeUInt16LE(1, 10) // colour planes
  header.writeUInt16LE(32, 12) // bits per pixel
  header.writeUInt32LE(bytes.length, 14)
  header.writeUInt32LE(HEADER_BYTES, 18)
  return Buffer.concat([header, bytes])
}
