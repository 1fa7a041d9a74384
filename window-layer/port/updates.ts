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
  downloaded: [release: ReleaseDescription, file: string]
  error: [error: Error]
}

export interface UpdateCheck {
  readonly available: boolean
  readonly version: string
  /** Cancels the download that follows this check. */
  cancel(): void
}

export interface UpdateEngine extends Emits<UpdateEvents> {
  autoDownload: boolean
  /** Read when the application quits. */
  installOnQuit: boolean
  /** Names the `app-update.yml` (provider, url, cache folder) to follow. */
  useConfiguration(file: string): void
  check(): Promise<UpdateCheck>
  /** Downloads what the last check found. */
  download(): Promise<void>
  quitAndInstall(options: { readonly silent: boolean; readonly restart: boolean }): void
}
