import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import {
  closeSync,
  fchmodSync,
  fsyncSync,
  openSync,
  readFileSync,
  readSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import type { InstallOutcome } from '../port'

const PKEXEC_DISMISSED = 126
const PKEXEC_NOT_ALLOWED = 127
/** From our own shell. */
const NO_PKEXEC = 125
/** From `install-update` itself. */
const DOWNLOAD_CHANGED = 3
const CHUNK_BYTES = 2 ** 20

/** A download that has been verified, and what it was then. */
export interface Verified {
  readonly file: string
  /** In base64. */
  readonly sha512: string
}

/**
 * Whatever happens on the way, `target` is the old file or the new one. All of it is over when this returns, since at
 * a quit there is no later.
 */
export function replaceFile(target: string, { file, sha512 }: Verified): void {
  // Beside the target, because a rename cannot come from another disk.
  const draft = `${target}.writing`
  const { mode } = statSync(target)
  try {
    rmSync(draft, { force: true })
    // Opened for nobody else: what is checked is what becomes the program.
    const descriptor = openSync(draft, 'wx', 0o600)
    try {
      if (copyInto(descriptor, file) !== sha512) throw changedDownload(file)
      fchmodSync(descriptor, mode)
      fsyncSync(descriptor)
    } finally {
      closeSync(descriptor)
    }
    renameSync(draft, target)
  } finally {
    rmSync(draft, { force: true })
  }
}

/** Deletes it too, so that the next check fetches it anew. */
function changedDownload(file: string): Error {
  rmSync(file, { force: true })
  return new Error('Its download has changed since it was checked.')
}

/** The digest of what was written. */
function copyInto(target: number, file: string): string {
  const digest = createHash('sha512')
  const chunk = Buffer.allocUnsafe(CHUNK_BYTES)
  const source = openSync(file, 'r')
  try {
    for (;;) {
      const piece = chunk.subarray(0, readSync(source, chunk))
      if (piece.length === 0) return digest.digest('base64')
      digest.update(piece)
      writeFileSync(target, piece)
    }
  } finally {
    closeSync(source)
  }
}

/** A verified `.deb`, with what the package's own `install-update` checks once more. */
export interface VerifiedDeb extends Verified {
  /** Of its release, in base64. */
  readonly signature: string
}

type DebOutcome =
  /** `tookMs` counts from the moment when the person had given the password. */
  { readonly kind: 'installed'; readonly tookMs: number } | Extract<InstallOutcome, { kind: 'not-allowed' }>

/**
 * Hands the file to the package's own `install-update`, for which the system asks the person for an administrator's
 * password. It outlives this process.
 */
export async function installDeb(
  { file, sha512, signature }: VerifiedDeb,
  installUpdate: string,
  env: NodeJS.ProcessEnv,
): Promise<DebOutcome> {
  const log = `${file}.log`
  // A file, since a pipe breaks when this process ends, and would take the installer with it.
  const output = openSync(log, 'w')
  const digest = Buffer.from(sha512, 'base64').toString('hex')
  try {
    // pkexec ends with its parent, so a shell stays as that; the last `exit` keeps it from giving up its place.
    const script = `command -v pkexec >/dev/null || exit ${NO_PKEXEC}; pkexec "$@"; exit $?`
    const command = ['-c', script, 'sh', installUpdate, file, digest, signature]
    const installer = spawn('/bin/sh', command, { env, detached: true, stdio: ['ignore', output, output] })
    const [status] = await once(installer, 'exit')
    const said = readFileSync(log, 'utf8')
    if (status === 0) return { kind: 'installed', tookMs: sinceBegun(said) }
    if (status === PKEXEC_DISMISSED) return { kind: 'not-allowed', why: null }
    if (status === PKEXEC_NOT_ALLOWED || status === NO_PKEXEC) {
      return { kind: 'not-allowed', why: whyNotAllowed(status, said) }
    }
    if (status === DOWNLOAD_CHANGED) throw changedDownload(file)
    throw new Error(`The system's installer stopped: ${reasonIn(said) ?? `status ${status}.`}`)
  } finally {
    closeSync(output)
    rmSync(log, { force: true })
  }
}

function sinceBegun(log: string): number {
  const begun = /^Begun at (\d+)$/m.exec(log)?.[1]
  return begun === undefined ? 0 : Date.now() - Number(begun) * 1000
}

/** pkexec has one status for all of these, and tells them apart in words that it never translates. */
function whyNotAllowed(status: number, log: string): string {
  if (status === NO_PKEXEC) return 'The system’s package “pkexec” is missing.'
  if (/authentication agent/i.test(log)) {
    return 'This desktop has no program that asks for an administrator’s password (a “polkit agent”).'
  }
  if (/not authorized/i.test(log)) return 'The password was not accepted.'
  return 'It has to be allowed by an administrator.'
}

/** On a full disk the later errors only follow from that, so it comes first. */
function reasonIn(log: string): string | undefined {
  const full = /no space left|enough free space/i.exec(log)?.[0]
  return (
    full ??
    log
      // A line that ends with a colon only announces the details below it.
      .match(/^E: .*[^:\n]$/gm)
      ?.at(-1)
      ?.slice('E: '.length)
  )
}
