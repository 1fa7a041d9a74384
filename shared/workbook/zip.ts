import { loadChunk } from '@quendal/kit/chunk-loading'
import type { Zippable } from 'fflate'

type Compression = 'STORE' | 'DEFLATE'

export interface ZipEntry {
  readonly path: string
  readonly data: string | Uint8Array
  readonly date?: Date
  /** By default that of the archive. */
  readonly compression?: Compression
}

interface ZipOptions {
  /** Stored as they are unless this says otherwise. */
  readonly compression?: Compression
  /** From 1, the fastest, to 9, the smallest. */
  readonly level?: number
  readonly comment?: string
}

export interface ZipEntryView {
  readonly path: string
  readonly directory: boolean
  text(): Promise<string>
  bytes(): Promise<Uint8Array>
}

export interface ZipContent {
  readonly files: readonly ZipEntryView[]
  get(path: string): ZipEntryView | null
}

/** The one library for zip files. */
export const loadZipLibrary = () => loadChunk(() => import('fflate'))

type Level = 0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9

/** A zip file of these entries, in their order. */
export async function buildZip(
  entries: readonly ZipEntry[],
  { compression: ofArchive = 'STORE', level = 6, comment = '' }: ZipOptions = {},
): Promise<Blob> {
  const { strToU8, zipSync } = await loadZipLibrary()
  const files: Zippable = {}
  for (const { path, data, date, compression = ofArchive } of entries) {
    const bytes = typeof data === 'string' ? strToU8(data) : data
    files[path] = [bytes, { level: (compression === 'STORE' ? 0 : level) as Level, ...(date && { mtime: date }) }]
  }
  const archive = zipSync(files)
  const words = strToU8(comment)
  // The library writes none. The archive ends with the comment's length and the comment itself.
  new DataView(archive.buffer, archive.byteOffset).setUint16(archive.length - 2, words.length, true)
  return new Blob([archive as BlobPart, words as BlobPart], { type: 'application/zip' })
}

/** The archive's list. An entry is unpacked when somebody reads it. */
export async function readZip(data: Blob | Uint8Array | ArrayBuffer): Promise<ZipContent> {
  const { strFromU8, unzipSync } = await loadZipLibrary()
  const archive =
    data instanceof Uint8Array ? data : new Uint8Array(data instanceof Blob ? await data.arrayBuffer() : data)
  const paths: string[] = []
  unzipSync(archive, {
    filter({ name }) {
      paths.push(name)
      return false
    },
  })

  /** By its place, since two entries may have one name. */
  function unpacked(place: number): Uint8Array {
    let at = 0
    const [bytes] = Object.values(unzipSync(archive, { filter: () => at++ === place }))
    return bytes ?? new Uint8Array()
  }
  const files = paths.map((path, place) => ({
    path,
    directory: path.endsWith('/'),
    text: async () => strFromU8(unpacked(place)),
    bytes: async () => unpacked(place),
  }))
  return { files, get: (path) => files.find((file) => file.path === path) ?? null }
}
