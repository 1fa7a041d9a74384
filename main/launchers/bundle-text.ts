import { escapeHtml } from '@quendal/kit/escape-html'
import { shellQuoted } from '@quendal/kit/shell-quoted'
import { type AppForm, appIdFor, linkFor } from '../pointer'
import type { LauncherHost } from './mac-host'

export interface LauncherApp {
  readonly key: string
  readonly app: string
  /** The form that it was last opened in. */
  readonly form: AppForm
  /** As `entryNames` gives it. */
  readonly name: string
  /** The file of its icon, already shaped the macOS way. */
  readonly iconPng: string
}

export const LAUNCH_SCRIPT = 'launch'

export function safeBundleName(name: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they have no place in a file's name.
  const allowed = name.replace(/[/:\u0000-\u001f]/g, ' ')
  return allowed.replace(/^\.+/, '').trim().slice(0, 80) || 'App'
}

export function launcherLink(host: LauncherHost, { app, form }: LauncherApp): string {
  return linkFor({ kind: 'app', app, form }, host.scheme)
}

/** The lines of the property list that say whose launcher a bundle is. */
export function identityLines(host: LauncherHost, key: string): string {
  return plistPair('CFBundleIdentifier', appIdFor(host.bundleId, key))
}

export function infoPlist(host: LauncherHost, app: LauncherApp): string {
  const name = app.name.trim() || 'My Orvek app'
  const pairs = {
    CFBundleName: name,
    CFBundleDisplayName: name,
    CFBundleExecutable: LAUNCH_SCRIPT,
    CFBundleIconFile: 'icon',
    CFBundlePackageType: 'APPL',
    CFBundleShortVersionString: host.version,
    CFBundleVersion: host.version,
    CFBundleInfoDictionaryVersion: '6.0',
    LSMinimumSystemVersion: '11.0',
  }
  return [
    '<?xml version="1.0" encoding="UTF-8"?>',
    '<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">',
    '<plist version="1.0">',
    '<dict>',
    identityLines(host, app.key),
    ...Object.entries(pairs).map(([key, value]) => plistPair(key, value)),
    // The launcher shows no Dock icon or menu bar of its own while it runs.
    '  <key>LSUIElement</key>',
    '  <true/>',
    '</dict>',
    '</plist>',
    '',
  ].join('\n')
}

/** Opens the link in the very application that made the launcher; when that has moved, in the one with its id. */
export function launcherScript(host: LauncherHost, app: LauncherApp): string {
  const link = shellQuoted(launcherLink(host, app))
  return [
    '#!/bin/sh',
    `# ${app.name.replace(/[\r\n]/g, ' ')}: opens this app in My Orvek (made by My Orvek, main/mac-launchers).`,
    `open -a ${shellQuoted(host.realBundle)} ${link} 2>/dev/null || exec open -b ${shellQuoted(host.bundleId)} ${link}`,
    '',
  ].join('\n')
}

function plistPair(key: string, value: string): string {
  return `  <key>${key}</key>\n  <string>${plistText(value)}</string>`
}

function plistText(text: string): string {
  return escapeHtml(text.replace(/\p{Cc}/gu, ''))
}
