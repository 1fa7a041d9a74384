import { verify } from 'node:crypto'
import { isRecord, textOf } from '@quendal/kit/unknown-value'
import { fieldsOf } from '../../outside-values'
import { pagesPublicKey } from '../pages-key'

/** The version of the page bridge that this application offers. */
export const PAGE_BRIDGE = 1

/** What a release's signature vouches for. Digests are SHA-256 in lower-case hexadecimal. */
export interface PagesPayload {
  /** It also names the release's folder. */
  readonly version: string
  /** Relative to the manifest's address; compressed when it ends in ".gz". */
  readonly bundle: string
  /** Of the bundle as it is downloaded, like `size`. */
  readonly sha256: string
  readonly size: number
  /** The version of the page bridge that these pages need. */
  readonly bridge: number
  /** It may only rise, so that nobody can bring an old release back. */
  readonly sequence: number
  /** The digest of every unpacked file, by its path. */
  readonly files: Readonly<Record<string, string>>
}

type ManifestVerdict =
  { readonly ok: true; readonly payload: PagesPayload } | { readonly ok: false; readonly reason: string }

/** What the store of bundles itself puts beside the releases' folders. Some disks take capitals for small letters. */
const NAMES_OF_THE_STORE = /^current\.json(\..*)?$|\.partial$/i

export function isPagesVersion(value: unknown): value is string {
  if (typeof value !== 'string' || value === '.' || value === '..') return false
  return /^[A-Za-z0-9._-]{1,64}$/.test(value) && !NAMES_OF_THE_STORE.test(value)
}

export function isSequence(value: unknown): value is number {
  return typeof value === 'number' && Number.isSafeInteger(value) && value >= 1
}

export function isBundlePath(value: unknown): value is string {
  return typeof value === 'string' && !value.includes('..') && !value.startsWith('/')
}

function isFileList(value: unknown): value is PagesPayload['files'] {
  return (
    isRecord(value) && Object.entries(value).every(([path, digest]) => isBundlePath(path) && typeof digest === 'string')
  )
}

const refused = (reason: string) => ({ ok: false, reason }) as const

/** Never throws. The key is 32 raw bytes in base64, by default the page key; one that cannot be used trusts nothing. */
export function verifyPagesManifest(text: string, key?: string): ManifestVerdict {
  try {
    const { payload, signature } = fieldsOf(JSON.parse(text))
    if (typeof payload !== 'string' || typeof signature !== 'string') {
      return refused('the manifest has no payload or signature')
    }
    const signed = Buffer.from(payload, 'base64')
    if (!verify(null, signed, pagesPublicKey(key), Buffer.from(signature, 'base64'))) {
      return refused("the manifest's signature does not match")
    }
    return checkedPayload(JSON.parse(signed.toString()))
  } catch (failure) {
    return refused(`the manifest is unreadable: ${textOf(failure)}`)
  }
}

function checkedPayload(document: unknown): ManifestVerdict {
  const { version, bundle, sha256, size, bridge, sequence, files } = fieldsOf(document)
  if (!isPagesVersion(version)) return refused('the manifest names no valid version')
  if (!isBundlePath(bundle)) return refused("the manifest's bundle path is not relative")
  if (typeof sha256 !== 'string' || typeof size !== 'number' || typeof bridge !== 'number') {
    return refused('the manifest is missing sha256, size or bridge')
  }
  if (!isSequence(sequence)) return refused('the manifest names no sequence (a page signed before pages were ordered)')
  if (!isFileList(files)) return refused('the manifest does not list its files')
  return { ok: true, payload: { version, bundle, sha256, size, bridge, sequence, files } }
}
