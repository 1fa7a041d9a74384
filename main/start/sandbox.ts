import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'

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

/** The system's settings that can forbid the sandbox, each with the value at which it does, and one that allows it. */
const SETTINGS = [
  ['user.max_user_namespaces', '0', '15000'],
  ['kernel.unprivileged_userns_clone', '0', '1'],
  ['kernel.apparmor_restrict_unprivileged_userns', '1', '0'],
] as const

function inForce(setting: string): string {
  try {
    return readFileSync(`/proc/sys/${setting.replaceAll('.', '/')}`, 'utf8').trim()
  } catch {
    // Not every system has every setting.
    return ''
  }
}

/**
 * Why no copy can show pages on this computer, and what to do about it; null when it is not the sandbox. The engine ends
 * where it can't start one.
 */
export function sandboxProblem(
  { userId, canMakeUserNamespace }: Pick<SandboxFacts, 'userId' | 'canMakeUserNamespace'>,
  read = inForce,
): string | null {
  if (userId === 0 || canMakeUserNamespace() !== false) return null
  const why = 'This computer doesn’t let it protect the pages that it shows'
  const forbidding = SETTINGS.find(([setting, forbids]) => read(setting) === forbids)
  if (!forbidding) return `${why}, since programs may not make user namespaces here.`
  const [setting, , allows] = forbidding
  const mend = `echo ${setting}=${allows} | sudo tee /etc/sysctl.d/sandbox.conf && sudo sysctl --system`
  return `${why}. An administrator can allow that with this command:\n\n${mend}`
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
