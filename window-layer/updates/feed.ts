import { createHash, hash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, open, readFile, rename, rm, stat, writeFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { ageOf } from '@quendal/kit/time-since'
import { textFieldOf } from '@quendal/kit/unknown-value'
import isAbove from 'semver/functions/gt'
import { parse } from 'yaml'
import { DESCRIPTION_FILE, type PackageForm, parseRelease, type Release } from './release'
import { type Network, piecesOf } from './request'

const MOST_DESCRIPTION_BYTES = 2 ** 16

/** How long a file that arrived damaged is left alone. It is mostly the site's own that is damaged, and it is large. */
const DAMAGED_REST_MS = 24 * 60 * 60 * 1000

const shortName = (content: string) => hash('sha256', content).slice(0, 16)

interface FeedWorld extends Network {
  readonly env: NodeJS.ProcessEnv
  readonly form: PackageForm
}

/** The newest release of a feed, and the way to its file. */
export interface Offer {
  readonly release: Release
  /** Where the download goes. Its folder holds downloads and nothing else. */
  readonly file: string
  isNewerThan(version: string): boolean
  download(cancelled: AbortSignal, onProgress: (percent: number) => void): Promise<void>
}

export async function readFeed(world: FeedWorld, configurationFile: string): Promise<Offer> {
  const { url, cacheName } = await readConfiguration(configurationFile)
  const description = new URL(`${url}/${DESCRIPTION_FILE[world.form]}`)
  const release = parseRelease(await text(piecesOf(world, description, MOST_DESCRIPTION_BYTES)))
  // Stamped builds share the cache's name, and must not install each other's files. The configuration's place
  // tells them apart: it lies in the data folder.
  const folder = join(world.env.XDG_CACHE_HOME || join(homedir(), '.cache'), cacheName, shortName(configurationFile))
  // The path is made of a digest, so that nothing in the feed can lead it elsewhere.
  const file = join(folder, `${shortName(`${release.version} ${release.sha512}`)}.${world.form}`)
  return {
    release,
    file,
    isNewerThan: (version) => isAbove(release.version, version),
    async download(cancelled, onProgress) {
      // Only a whole file ever has this name: an earlier run fetched it, and did not get to install it.
      if (existsSync(file)) return
      const mark = `${file}.damaged`
      const markedAt = await stat(mark).then(
        ({ mtimeMs }) => mtimeMs,
        () => null,
      )
      if (markedAt !== null && ageOf(markedAt, world.clock.now()) < DAMAGED_REST_MS) throw damaged('it rests for a day')
      await mkdir(folder, { recursive: true, mode: 0o700 })
      const pieces = piecesOf(world, new URL(release.path, description), release.size, cancelled)
      const isWhole = await save(pieces, release, file, onProgress)
      await rm(mark, { force: true })
      if (isWhole) return
      await writeFile(mark, '')
      throw damaged('it does not have the digest that the feed names')
    },
  }
}

const damaged = (how: string) => new Error(`The download was damaged: ${how}`)

async function readConfiguration(file: string): Promise<{ url: string; cacheName: string }> {
  const fields: unknown = parse(await readFile(file, 'utf8'))
  const url = textFieldOf(fields, 'url')
  const cacheName = textFieldOf(fields, 'updaterCacheDirName')
  if (textFieldOf(fields, 'provider') === 'generic' && URL.canParse(url) && cacheName) return { url, cacheName }
  throw new Error(`${file} names no feed`)
}

/** Answers whether the file that came is the one described. Only then is it kept. */
async function save(
  pieces: AsyncIterable<Uint8Array>,
  { size, sha512 }: Release,
  file: string,
  onProgress: (percent: number) => void,
): Promise<boolean> {
  const part = `${file}.part`
  const digest = createHash('sha512')
  const handle = await open(part, 'w')
  try {
    let bytes = 0
    for await (const piece of pieces) {
      digest.update(piece)
      await handle.appendFile(piece)
      bytes += piece.length
      onProgress((100 * bytes) / size)
    }
    if (digest.digest('base64') !== sha512) return false
    await handle.sync()
    await rename(part, file)
    return true
  } finally {
    await handle.close()
    await rm(part, { force: true })
  }
}
