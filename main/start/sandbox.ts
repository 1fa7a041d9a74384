import { spawnSync } from 'node:child_process'

const PROBE_TIMEOUT_MS = 5000

const NO_SANDBOX =
  "This computer does not let the My Orvek AppImage protect the pages it shows (Ubuntu 24 and later keep the AppImage's sandbox from starting). Install the .deb from the download page instead; it sets this up for you."

export interface SandboxFacts {
  readonly system: NodeJS.Platform
  /** The value of `APPIMAGE`. */
  readonly appImage: string | undefined
  /** -1 where the system has none. */
  readonly userId: number
  readonly canMakeUserNamespace: () => boolean | null
}

/**
 * The sentence to show when an AppImage copy may not run its page sandbox. If that could not be found out, it counts as
 * not allowed.
 */
export function appImageSandboxProblem(facts: SandboxFacts): string | null {
  if (facts.system !== 'linux' || !facts.appImage || facts.userId === 0) return null
  return facts.canMakeUserNamespace() === true ? null : NO_SANDBOX
}

/** Null when the system could not be asked. */
export function canMakeUserNamespace(): boolean | null {
  const probe = spawnSync('unshare', ['--user', '--map-root-user', 'true'], {
    stdio: 'ignore',
    timeout: PROBE_TIMEOUT_MS,
  })
  return probe.error ? null : probe.status === 0
}

export function linuxDownloadPage(web: string): string {
  return `${web}/desktop/download?product=company-app&os=linux`
}
