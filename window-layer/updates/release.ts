// What a feed's folder holds, for the engine that reads it and the tool that writes it.
import { isRecord } from '@quendal/kit/unknown-value'
import valid from 'semver/functions/valid'
import { parseDocument } from 'yaml'
import type { ReleaseDescription } from '../port'

export type PackageForm = 'one-file' | 'deb'

/** Each form has a description of its own, since a description signs one file. */
export const DESCRIPTION_FILE: Readonly<Record<PackageForm, string>> = {
  'one-file': 'latest-one-file.yml',
  deb: 'latest-deb.yml',
}

/** No signature covers the size. A release site in false hands could else fill a person's disk. */
export const MOST_PACKAGE_BYTES = 2 ** 30

export interface Release extends ReleaseDescription {
  /** The file's address, relative to the description's. */
  readonly path: string
  readonly size: number
  /** In base64. */
  readonly sha512: string
}

export function parseRelease(text: string): Release {
  const document = parseDocument(text)
  const fields: unknown = document.errors.length === 0 && document.toJS()
  if (isRecord(fields)) {
    const { version, path, size, sha512 } = fields
    const hasVersion = typeof version === 'string' && valid(version) === version
    const hasSize = typeof size === 'number' && Number.isSafeInteger(size) && size > 0 && size <= MOST_PACKAGE_BYTES
    if (hasVersion && hasSize && typeof path === 'string' && typeof sha512 === 'string') {
      return { ...fields, version, path, size, sha512 }
    }
  }
  throw new Error('the feed answered with something that describes no release')
}
