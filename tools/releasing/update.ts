import { constants, copyFileSync, mkdirSync, renameSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { readPackage } from '@quendal/window-layer/updates/package-file'
import {
  DESCRIPTION_FILE,
  MOST_PACKAGE_BYTES,
  type PackageForm,
  parseRelease,
  type Release,
} from '@quendal/window-layer/updates/release'
import isAbove from 'semver/functions/gt'
import { stringify } from 'yaml'
import { FEED_FOLDER, FEEDS_PATH } from '../../main/updates/feed'
import { sha512OfFile, signedUpdateText } from '../../main/updates/update-signature'
import { readWholeFile, writeWholeFile } from '../../main/whole-file'
import { checkVersion } from '../packaging/version'
import { foreignFeed, type ReleaseKeys } from './keys'

/** Where the general build's update feed for Linux lies on a release site. */
export const UPDATE_FEED_FOLDER = `${FEEDS_PATH}/${FEED_FOLDER.linux}`

interface ReleaseUpdateOptions {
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
  const found = await readPackage(file)
  if (!found) throw new Error(`${file} is no package that tools/package made.`)
  const { size } = statSync(file)
  if (size > MOST_PACKAGE_BYTES) throw new Error(`${file} is larger than any copy would fetch.`)
  const { form, name: application } = found
  if (found.version !== version) {
    throw new Error(
      `${file} holds ${found.version}: released as ${version}, every copy would fetch it again and again.`,
    )
  }
  const last = { 'one-file': lastRelease(to, 'one-file'), deb: lastRelease(to, 'deb') }
  for (const release of Object.values(last)) {
    if (!release) continue
    const signedText = signedUpdateText(release.version, release.sha512)
    if (!keys.signed(signedText, stringOrEmpty(release.orvekSignature))) throw new Error(foreignFeed(to))
    if (release.application !== undefined && release.application !== application) {
      throw new Error(`${file} is ${application}, and this feed is for the copies of ${release.application}.`)
    }
  }
  const lastVersion = last[form]?.version
  if (lastVersion && !isAbove(version, lastVersion)) {
    throw new Error(`The version must rise: the feed is at ${lastVersion}.`)
  }

  const sha512 = await sha512OfFile(file)
  // Named by its content, so that no cache on the way can pair a description with another file.
  const name = `update-${version}-${Buffer.from(sha512, 'base64').toString('hex', 0, 6)}`
  const path = `${name}${form === 'deb' ? '.deb' : '.AppImage'}`
  const orvekSignature = keys.sign(signedUpdateText(version, sha512))
  const release = { version, path, size, sha512, application, orvekSignature }
  mkdirSync(to, { recursive: true })
  const draft = join(to, `${path}.writing`)
  copyFileSync(file, draft, constants.COPYFILE_FICLONE)
  renameSync(draft, join(to, path))
  // Last, so that nobody reads a description whose file is not there yet.
  writeWholeFile(join(to, DESCRIPTION_FILE[form]), stringify(release, { lineWidth: 0 }))
  return release
}

function lastRelease(feedFolder: string, form: PackageForm): Release | null {
  const description = readWholeFile(join(feedFolder, DESCRIPTION_FILE[form]))
  return description === null ? null : parseRelease(description)
}
