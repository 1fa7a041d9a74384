import type { Emits } from './events'

/** The feed's description of a release, with every further field that it carries. */
export interface ReleaseDescription {
  readonly version: string
  readonly [field: string]: unknown
}

export interface UpdateEvents {
  checking: []
  none: []
  available: [release: ReleaseDescription]
  progress: [percent: number]
  /** The file is not installed until it is accepted. */
  downloaded: [release: ReleaseDescription, file: string]
  /**
   * The system has installed another version in this copy's place. A restart is all that it still needs. It is urgent when
   * this copy's own files are gone: then nothing more opens in it.
   */
  replaced: [version: string, urgent: boolean]
  /** The application is quitting, and the accepted file could not be installed. */
  missed: [version: string, error: Error]
  /** Told before the operation rejects with it. A feed that cannot be reached says "net::ERR_…". */
  error: [error: Error]
}

export interface UpdateCheck {
  readonly available: boolean
  readonly version: string
  /** Cancels the download that follows this check: it rejects, and no error is told. */
  cancel(): void
}

export interface InstallOptions {
  readonly silent: boolean
  readonly restart: boolean
}

export type InstallOutcome =
  | { readonly kind: 'quitting' }
  /**
   * It is installed, and took so long that the person may be at work again. So nothing quits, and from now on
   * `quitAndInstall` only quits.
   */
  | { readonly kind: 'installed' }
  /** The system did not let it be installed, and nothing has changed. `why` is null when the person said no. */
  | { readonly kind: 'not-allowed'; readonly why: string | null }

export interface UpdateEngine extends Emits<UpdateEvents> {
  autoDownload: boolean
  /** Read when the application quits. */
  installOnQuit: boolean
  /** Installing asks for an administrator's password. So only a restart installs, whatever `installOnQuit` says. */
  readonly asksForPassword: boolean
  /** Names the `app-update.yml` (provider, url, cache folder) to follow. */
  followConfiguration(file: string): void
  check(): Promise<UpdateCheck>
  /** Downloads what the last check found. The file accepted before stays, however this ends. */
  download(): Promise<void>
  /** Why the file cannot take this copy's place, whoever signed it; null when it can. */
  misfit(file: string): Promise<string | null>
  /**
   * Makes the last download the file to install, in place of the one accepted before. A file that changes after this
   * is not installed.
   */
  accept(): void
  /** Installs the accepted file and quits. */
  quitAndInstall(options: InstallOptions): Promise<InstallOutcome>
}
