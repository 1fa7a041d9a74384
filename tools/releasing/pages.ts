import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { isDeepStrictEqual } from 'node:util'
import { gzipSync } from 'node:zlib'
import {
  filesUnder,
  isBundlePath,
  isPagesVersion,
  isSequence,
  PAGE_BRIDGE,
  type PagesPayload,
  STAMP_FILE,
  unpackBundle,
} from '../../main/built/bundles'
import { sha256 } from '../../main/built/sha256'
import { readWholeFile, writeWholeFile } from '../../main/whole-file'
import { foreignFeed, type ReleaseKeys } from './keys'
import { fitsTarHeader, tarOf } from './tar'

/** Where the page feed lies on a release site. */
export const PAGES_FEED_FOLDER = 'releases/company-app/pages'
export const MANIFEST_FILE = 'manifest.json'

/** Where a built copy has the full bundle of its pages, ready for `tools/release pages`. The application never reads it. */
export const fullPagesIn = (folder: string) => join(folder, 'dist/pages')

export interface PagesRelease {
  readonly version: string
  readonly sequence: number
}

interface ReleasePagesOptions extends PagesRelease {
  /** The full bundle. */
  readonly folder: string
  /** The feed's folder. */
  readonly to: string
  readonly keys: ReleaseKeys
}

const stampOf = ({ version, sequence }: PagesRelease) => Buffer.from(`${JSON.stringify({ version, sequence })}\n`)

export function stampPages(folder: string, release: PagesRelease): void {
  writeFileSync(join(folder, STAMP_FILE), stampOf(release))
}

/** The release that a feed's folder offers now. With keys, it throws when others signed it. */
export function releasedPages(feedFolder: string, keys?: ReleaseKeys): PagesPayload | null {
  const manifest = readWholeFile(join(feedFolder, MANIFEST_FILE))
  if (manifest === null) return null
  const { payload, signature } = JSON.parse(manifest)
  const signed = Buffer.from(payload, 'base64')
  if (keys && !keys.signed(signed, signature)) throw new Error(foreignFeed(feedFolder))
  return JSON.parse(signed.toString())
}

export function signedManifest(payload: unknown, keys: ReleaseKeys): string {
  const signed = Buffer.from(JSON.stringify(payload))
  return `${JSON.stringify({ payload: signed.toString('base64'), signature: keys.sign(signed) })}\n`
}

/** Publishes a folder of pages, unless that was done already. It throws, with nothing written, for a release that no application would take. */
export async function releasePages(options: ReleasePagesOptions): Promise<PagesPayload> {
  const { folder, to, keys, version, sequence } = options
  const paths = [...new Set([...filesUnder(folder), STAMP_FILE])].sort()
  const contentOf = (path: string) => (path === STAMP_FILE ? stampOf(options) : readFileSync(join(folder, path)))
  const files = paths.map((path) => [path, contentOf(path)] as const)
  const digests = Object.fromEntries(files.map(([path, content]) => [path, sha256(content)]))
  const last = releasedPages(to, keys)
  // One release may be packaged several times, with brands and without. All share these pages, which are published only
  // once.
  if (last && isDeepStrictEqual([last.version, last.sequence, last.files], [version, sequence, digests])) return last
  const refusal = refusalOf(options, paths, last)
  if (refusal) throw new Error(refusal)

  const bytes = gzipSync(await tarOf(files), { level: 9 })
  const digest = sha256(bytes)
  const payload: PagesPayload = {
    version,
    // Named by its content, so that no cache on the way can pair a manifest with another bundle.
    bundle: `pages-${sequence}-${digest.slice(0, 12)}.tar.gz`,
    sha256: digest,
    size: bytes.length,
    bridge: PAGE_BRIDGE,
    sequence,
    files: digests,
  }
  await unpackOnTrial(bytes, payload)

  stampPages(folder, options)
  writeWholeFile(join(to, payload.bundle), bytes)
  // Last, so that nobody reads a manifest whose bundle is not there yet.
  writeWholeFile(join(to, MANIFEST_FILE), signedManifest(payload, keys))
  return payload
}

function refusalOf({ version, sequence }: PagesRelease, paths: readonly string[], last: PagesRelease | null) {
  if (!isPagesVersion(version)) {
    return `"${version}" is no version: use 1 to 64 letters, digits, ".", "_" or "-", and no name like "current.json".`
  }
  if (!isSequence(sequence)) return 'The sequence must be a whole number from 1 on.'
  if (last && sequence <= last.sequence) return `The sequence must rise: the feed is at ${last.sequence}.`
  if (version === last?.version) return `The feed has ${version} already, and who has it would not fetch it again.`
  const unfit = paths.find((path) => !isBundlePath(path) || !fitsTarHeader(path))
  return unfit && `A bundle cannot hold this path (too long, not ASCII, or with ".."): ${unfit}`
}

/** The library wrote the archive and the application's own code reads it, so each checks the other. */
async function unpackOnTrial(bytes: Buffer, payload: PagesPayload): Promise<void> {
  const trial = mkdtempSync(join(tmpdir(), 'orvek-pages-'))
  try {
    await unpackBundle(bytes, payload, trial)
  } finally {
    rmSync(trial, { recursive: true })
  }
}
