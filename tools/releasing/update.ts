import { constants, copyFileSync, mkdirSync, renameSync, statSync } from 'node:fs'
import { extname, join } from 'node:path'
import { DESCRIPTION_FILE, type PackageForm, parseRelease, type Release } from '@quendal/window-layer/updates/release'
import isAbove from 'semver/functions/gt'
import { stringify } from 'yaml'
import { FEED_FOLDER, FEEDS_PATH } from '../../main/updates/feed'
import { sha512OfFile, signedUpdateText } from '../../main/updates/update-signature'
import { readWholeFile, writeWholeFile } from '../../main/whole-file'
import { versionOfDeb } from '../packaging/deb'
import { versionOfOneFile } from '../packaging/one-file'
import { checkVersion } from '../packaging/version'
import type { ReleaseKeys } from './keys'

/** Where the general build's update feed for Linux lies on a release site. */
export const UPDATE_FEED_FOLDER = `${FEEDS_PATH}/${FEED_FOLDER.linux}`

export interface ReleaseUpdateOptions {
  /** A `.deb`, or the one-file form. */
  readonly file: string
  readonly version: string
  /** The feed's folder. */
  readonly to: string
  readonly keys: ReleaseKeys
}

/** Publishes a package. It throws, with nothing written, for a release that no copy would take, or would take for ever. */
export async function releaseUpdate({ file, version, to, keys }: ReleaseUpdateOptions): Promise<Release> {
  checkVersion(version)
  const form: PackageForm = extname(file) === '.deb' ? 'deb' : 'one-file'
  const { size } = statSync(file)
  if (size === 0) throw new Error(`${file} is empty.`)
  const inside = await (form === 'deb' ? versionOfDeb(file) : versionOfOneFile(file))
  if (inside !== null && inside !== version) {
    throw new Error(`${file} holds ${inside}: released as ${version}, every copy would fetch it again and again.`)
  }
  const description = join(to, DESCRIPTION_FILE[form])
  const last = readWholeFile(description)
  const lastVersion = last === null ? null : parseRelease(last).version
  if (lastVersion && !isAbove(version, lastVersion)) {
    throw new Error(`The version must rise: the feed is at ${lastVersion}.`)
  }

  const sha512 = await sha512OfFile(file)
  // Named by its content, so that no cache on the way can pair a description with another file.
  const name = `update-${version}-${Buffer.from(sha512, 'base64').toString('hex', 0, 6)}`
  const path = `${name}${form === 'deb' ? '.deb' : '.AppImage'}`
  const release = { version, path, size, sha512, orvekSignature: keys.sign(signedUpdateText(version, sha512)) }
  mkdirSync(to, { recursive: true })
  const draft = join(to, `${path}.writing`)
  copyFileSync(file, draft, constants.COPYFILE_FICLONE)
  renameSync(draft, join(to, path))
  // Last, so that nobody reads a description whose file is not there yet.
  writeWholeFile(description, stringify(release, { lineWidth: 0 }))
  return release
}
