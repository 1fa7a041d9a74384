import { gzipSync } from 'node:zlib'
import { newKeys } from '../../../tools/releasing/keys'
import { signedManifest } from '../../../tools/releasing/pages'
import { tarOf } from '../../../tools/releasing/tar'
import type { PagesPayload } from '../bundles'
import { sha256 } from '../sha256'

type Files = Readonly<Record<string, string>>

export const FEED = 'https://releases.example/pages/manifest.json'
export const PART = 'parts/chart.js'

/** What the installer carries of a release. */
export const coreFiles = (version: string, sequence: number): Files => ({
  'index.html': `page ${version}`,
  'pages-version.json': JSON.stringify({ version, sequence }),
})

export interface Publishing {
  /** What the bundle holds; by default the core and one part. */
  readonly files?: Files
  /** Fields that are signed in place of the true ones. */
  readonly payload?: Partial<PagesPayload>
  /** In place of the archive. */
  readonly bytes?: Buffer
}

/** A release site in memory. Unlike the release tool it publishes whatever it is told to. */
export class Feed {
  readonly keys = newKeys()
  /** By the last segment of the address. */
  readonly served = new Map<string, string | Buffer>()
  readonly requests: string[] = []
  #held: Promise<unknown> | undefined

  async publish(version: string, sequence: number, { files, payload, bytes }: Publishing = {}): Promise<void> {
    const entries = Object.entries(files ?? { ...coreFiles(version, sequence), [PART]: `part ${version}` })
    const bundle = payload?.bundle ?? `${version}.tar.gz`
    const tar = await tarOf(entries.map(([path, text]) => [path, Buffer.from(text)]))
    const archive = bytes ?? (bundle.endsWith('.gz') ? gzipSync(tar) : tar)
    const digests = Object.fromEntries(entries.map(([path, text]) => [path, sha256(text)]))
    const facts = {
      version,
      sequence,
      bundle,
      bridge: 1,
      sha256: sha256(archive),
      size: archive.length,
      files: digests,
    }
    this.served.set(bundle, archive)
    this.served.set('manifest.json', signedManifest({ ...facts, ...payload }, this.keys))
  }

  /** Requests hang until the function that it returns is called. */
  hold(): () => void {
    const { promise, resolve } = Promise.withResolvers<void>()
    this.#held = promise
    return resolve
  }

  readonly fetch = async (address: unknown): Promise<Response> => {
    const name = String(address).slice(new URL('.', FEED).href.length)
    this.requests.push(name)
    await this.#held
    const content = this.served.get(name)
    return content === undefined
      ? new Response(null, { status: 404 })
      : new Response(new Uint8Array(Buffer.from(content)))
  }
}
