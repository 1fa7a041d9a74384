import type { Clock, InstallOptions, ReleaseDescription, Unlisten, UpdateEngine } from '@quendal/window-layer/port'

export type UpdateState =
  /** Not a packaged copy, or one without a feed: nothing ever runs. */
  | { readonly kind: 'unsupported' }
  | { readonly kind: 'idle' }
  | { readonly kind: 'checking' }
  | { readonly kind: 'current'; readonly checkedAt: number }
  | { readonly kind: 'downloading'; readonly version: string; readonly percent: number }
  /** With `waitingFor`, a restart waits for that many live runs to end. */
  | { readonly kind: 'ready'; readonly version: string; readonly waitingFor?: number }
  /** The system may be asking for a password, or is at work on it. */
  | { readonly kind: 'installing'; readonly version: string }
  | { readonly kind: 'failed'; readonly message: string; readonly at: number }

export interface UpdaterSettings {
  readonly checkEveryMs?: number
  readonly autoCheck?: boolean
  readonly installOnQuit?: boolean
  readonly waitForRuns?: boolean
}

export interface UpdateBox {
  readonly type: 'info' | 'warning'
  readonly message: string
  readonly detail: string
}

export type Soon<Value> = Value | Promise<Value>

/** While it is active nothing leaves this computer: no check and no download. */
interface QuietMode {
  active(): boolean
  onChange(listener: (on: boolean) => void): Unlisten
  /** Names the updater as one that obeys quiet mode. Returns what takes that back. */
  declare(): () => void
}

/** The work that a restart would stop. */
export interface LiveRuns {
  liveCount(): Soon<number>
  /** Asks the person. */
  mayRestartNow(): Soon<boolean>
  onChange(listener: () => void): Unlisten
}

/** All that is particular to one application. */
export interface UpdaterHost {
  readonly engine: UpdateEngine
  readonly clock: Clock
  readonly appName: string
  readonly isPackaged: boolean
  readonly offReason: string | null
  /** The folder for the engine's configuration file. */
  configDir(): string
  readonly cacheDirName: string
  /** Read at the start and before each check. */
  feed(): { readonly name: string; readonly url: string }
  settings(): UpdaterSettings
  log(level: 'info' | 'warn' | 'error', event: string, data?: Readonly<Record<string, unknown>>): void
  changed(): void
  prepareToQuit(): Soon<void>
  readonly installArgs: InstallOptions
  tell(box: UpdateBox): void
  /** Answers whether the person could be told. */
  notifyReady(version: string): boolean
  upToDateDetail(): string

  readonly firstCheckMs?: number
  /** Why the release is refused before its file is fetched; null when only the file can tell. */
  refuseRelease?(info: ReleaseDescription): Soon<string | null>
  /** Null when the file may be installed, else why not. */
  verifyDownload?(file: string, info: ReleaseDescription): Soon<string | null>
  readonly quiet?: QuietMode
  readonly runs?: LiveRuns
  /** Why the version may not be taken yet, or null. */
  holdBack?(version: string, asked: boolean): string | null
  /** Whether a found version replaces the ready one. Without this, a higher one does. */
  replaces?(version: string, pending: string): boolean
  beforeCheck?(): Soon<void>
  beforeInstall?(version: string): Soon<void>
  /** Asks the person for the restart into a version that took long to install. They have gone on working meanwhile. */
  mayRestart?(version: string): Soon<boolean>
  /** A version was not installed. `why` is null when the person refused it; `told` when they have read why. */
  missed?(version: string, why: string | null, told: boolean): void
  /** May add fields to each state before it is kept. */
  decorate?(state: UpdateState): UpdateState
  configure?(engine: UpdateEngine): void
}
