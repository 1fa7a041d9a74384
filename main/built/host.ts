import type { WindowLayer } from '@quendal/window-layer/port'
import type { PlatformAddresses } from '../addresses'
import type { BuiltChats } from '../chat'
import type { ShellFiles } from '../shell-files'
import type { BuiltAuthConfig } from './sign-in'

export interface BuiltHost {
  /** Its data folder has been set. */
  readonly layer: Pick<
    WindowLayer,
    'app' | 'channels' | 'cipher' | 'clock' | 'fetch' | 'ownFiles' | 'profile' | 'windows'
  >
  /** The folder of the desktop code. The installer's core and the bridges lie beside it. */
  readonly mainFolder: string
  /** For the query of each page: see `ShellFiles`. */
  readonly look?: ShellFiles['look']
  readonly addresses: Pick<PlatformAddresses, 'web'>
  readonly env: NodeJS.ProcessEnv
  /** Ends when the app is not being emptied of a person any more. */
  readonly emptied: (appId: string) => Promise<void>
  /** Whether the platform refuses the session in the profile with that key. */
  readonly isSessionRefused: (key: string) => Promise<boolean>
  readonly chats: Pick<
    BuiltChats,
    'attachBuiltChat' | 'endBuiltChat' | 'builtChatOn' | 'openBuiltChat' | 'resetBuiltChat'
  >
  /** Writes a line to the error console. */
  readonly echo: (line: string) => void
  /** These two replace the build's own settings in tests that have a platform of their own. The environment cannot. */
  readonly pageKey?: string
  readonly auth?: BuiltAuthConfig
}

/** Tells of a problem that nobody can act on. */
export type Report = (what: string, detail: string) => void

export function reportTo(echo: BuiltHost['echo']): Report {
  return (what, detail) => echo(`company-app: ${what}: ${detail}`)
}
