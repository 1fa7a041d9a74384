import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { pictures } from '@quendal/window-layer/pictures'
import { pagesPublicKey } from '../../main/built/pages-key'
import { UPDATE_SIGNATURE_TAG } from '../../main/updates/update-signature'
import { writeWholeFile } from '../../main/whole-file'
import { outputOf } from '../command'
import { filledIn } from './filled-in'
import type { Packing } from './identity'

interface DebPacking extends Packing {
  /** As "Name <address>". */
  readonly maintainer: string
  /** The public half of the key that signs updates, as the build settings hold it. */
  readonly updateKey: string
  readonly homepage: string
}

/** What the system calls to let an update be installed, and what checks its signature then. */
const FOR_UPDATES = ['pkexec | policykit-1', 'openssl']

/** What Node and the native libraries are linked against, and the oldest engine that the window layer has run on. */
const LIBRARIES = ['libc6 (>= 2.28)', 'libgcc-s1', 'libstdc++6', 'libwebkit2gtk-4.1-0 (>= 2.50)']

/** The largest that icon themes have. */
const ICON_PX = 512

async function dependencies(): Promise<string[]> {
  const toRun = await outputOf(['bash', '-c', `source tools/setup/system.sh && echo \${PACKAGES_TO_RUN[*]}`])
  return [...LIBRARIES, ...FOR_UPDATES, ...toRun.split(' ')]
}

function themeIcon(file: string): Uint8Array {
  const picture = pictures.decode(readFileSync(file))
  if (!picture) throw new Error(`${file} is no picture.`)
  return picture.resize({ width: ICON_PX, height: ICON_PX }).toPng()
}

/** The copy in `/opt`, with a command, an icon, and a desktop entry that also opens its links. */
export async function makeDeb(packing: DebPacking): Promise<void> {
  const { folder, identity, version, out, quick, maintainer, updateKey, homepage } = packing
  const { name } = identity
  const root = mkdtempSync(join(tmpdir(), 'orvek-deb-'))
  try {
    cpSync(folder, join(root, 'opt', name), { recursive: true })
    const values = {
      NAME: name,
      TITLE: identity.title,
      // The password dialog would show only what follows the last entity or square bracket.
      TITLE_IN_CDATA: identity.title.replaceAll('[', '(').replaceAll(']', ')'),
      DESCRIPTION: identity.description,
      SYNOPSIS: identity.description.replace(/\.$/, ''),
      SCHEME: identity.scheme,
      WINDOW_CLASS: identity.windowClass,
      VERSION: version,
      MAINTAINER: maintainer,
      HOMEPAGE: homepage,
      SIGNATURE_TAG: UPDATE_SIGNATURE_TAG,
      UPDATE_KEY: pagesPublicKey(updateKey).export({ format: 'pem', type: 'spki' }).toString().trim(),
      DATE: new Date().toUTCString().replace('GMT', '+0000'),
      DEPENDS: (await dependencies()).join(', '),
      KILOBYTES: String(Number.parseInt(await outputOf(['du', '-sk', '--apparent-size', root]), 10)),
    }
    const put = (path: string, content: string | Uint8Array, mode?: number) =>
      writeWholeFile(join(root, path), content, { mode, flush: false })
    const template = (file: string) => filledIn(readFileSync(join(import.meta.dirname, 'debian', file), 'utf8'), values)

    put('DEBIAN/control', template('control'))
    for (const script of ['postinst', 'prerm', 'postrm']) put(`DEBIAN/${script}`, template(script), 0o755)
    put(`opt/${name}/resources/apparmor-profile`, template('apparmor-profile'))
    put(`opt/${name}/resources/install-update`, template('install-update.sh'), 0o755)
    put(`usr/share/polkit-1/actions/${name}.policy`, template('update.policy'))
    put(`usr/share/applications/${identity.entry}.desktop`, template('entry.desktop'))
    put(`usr/share/doc/${name}/copyright`, template('copyright'))
    put(`usr/share/doc/${name}/changelog.gz`, gzipSync(template('changelog'), { level: 9 }))
    put(`usr/share/lintian/overrides/${name}`, template('lintian-overrides'))
    put(`usr/share/icons/hicolor/${ICON_PX}x${ICON_PX}/apps/${name}.png`, themeIcon(join(folder, 'resources/icon.png')))
    mkdirSync(join(root, 'usr/bin'))
    symlinkSync(`/opt/${name}/launch`, join(root, 'usr/bin', name))

    // Whatever the packager's umask, every user may read and run it, and only root may change it.
    await outputOf(['chmod', '-R', 'u=rwX,go=rX', root])
    await outputOf(['dpkg-deb', '--root-owner-group', ...(quick ? ['-Zgzip', '-z1'] : ['-Zxz']), '--build', root, out])
  } finally {
    rmSync(root, { recursive: true, force: true })
  }
}
