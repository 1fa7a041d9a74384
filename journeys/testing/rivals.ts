// What a person would pick instead: each shows addresses in windows, with a storage of its own for each.
import { createHash, X509Certificate } from 'node:crypto'
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { LocalTrust } from '@quendal/settings'
import { bareViewCommand } from '@quendal/testing/launches'

export type Command = readonly [program: string, ...args: string[]]

/** The command that shows the address, with the storage numbered `nth`. All its storage lies in the folder. */
type Rival = (folder: string, nth: number, address: string, trust: LocalTrust) => Command

const SYSTEM_AUTHORITIES = '/etc/ssl/certs/ca-certificates.crt'

function chromium(address: string, { certificate }: LocalTrust, ...storage: readonly string[]): Command {
  const key = new X509Certificate(certificate).publicKey.export({ type: 'spki', format: 'der' })
  return [
    'chromium',
    // It refuses to start as root with its sandbox.
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    '--no-first-run',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
    `--ignore-certificate-errors-spki-list=${createHash('sha256').update(key).digest('base64')}`,
    // As large as an app's window.
    '--window-size=1280,860',
    // Its windows open on top of each other, and a covered one would never draw.
    '--disable-backgrounding-occluded-windows',
    ...storage,
    `--app=${address}`,
  ]
}

const gnomeWeb: Rival = (folder, nth, address, { authority }) => {
  const profile = join(folder, String(nth))
  mkdirSync(profile, { recursive: true })
  // Else it would bring back the tabs of its earlier runs.
  for (const file of ['session_state.xml', 'session_state.xml~']) rmSync(join(profile, file), { force: true })
  // It trusts only the system's authorities, so it is shown ours in the place of their file. Nobody else sees that.
  const authorities = join(profile, 'authority.pem')
  writeFileSync(authorities, authority)
  const trusting = ['--dev-bind', '/', '/', '--ro-bind', authorities, SYSTEM_AUTHORITIES, '--die-with-parent']
  return ['bwrap', ...trusting, 'epiphany', `--profile=${profile}`, address]
}

export const RIVALS = {
  Chromium: (folder, nth, address, trust) => chromium(address, trust, `--user-data-dir=${join(folder, String(nth))}`),
  // The later commands hand their address to the first, and end.
  'Chromium, as profiles of one browser': (folder, nth, address, trust) =>
    chromium(address, trust, `--user-data-dir=${folder}`, `--profile-directory=app-${nth}`),
  'GNOME Web': gnomeWeb,
  'a bare web view': (folder, nth, address, trust) =>
    bareViewCommand(join(folder, String(nth)), trust.certificate, address),
} as const satisfies Record<string, Rival>
