import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { esc } from '@quendal/icons/app-icons/markup'
import { pictures } from '@quendal/window-layer/pictures'
import { writeWholeFile } from '../../main/whole-file'
import { outputOf } from '../command'
import { filledIn } from './filled-in'
import type { Packing } from './identity'

export interface DebPacking extends Packing {
  /** As "Name <address>". */
  readonly maintainer: string
}

/** What Node and the native libraries are linked against, and the oldest engine that the window layer has run on. */
const LIBRARIES = ['libc6 (>= 2.28)', 'libgcc-s1', 'libstdc++6', 'libwebkit2gtk-4.1-0 (>= 2.50)']

/** The largest that icon themes have. */
const ICON_PX = 512

async function dependencies(): Promise<string[]> {
  const toRun = await outputOf(['bash', '-c', `source tools/setup/system.sh && echo \${PACKAGES_TO_RUN[*]}`])
  return [...LIBRARIES, ...toRun.split(' ')]
}

function themeIcon(file: string): Uint8Array {
  const picture = pictures.decode(readFileSync(file))
  if (!picture) throw new Error(`${file} is no picture.`)
  return picture.resize({ width: ICON_PX, height: ICON_PX }).toPng()
}

/** The copy in `/opt`, with a command, an icon, and a desktop entry that also opens its links. */
export async function makeDeb({ folder, identity, version, out, quick, maintainer }: DebPacking): Promise<void> {
  const { name } = identity
  const root = mkdtempSync(join(tmpdir(), 'orvek-deb-'))
  try {
    cpSync(folder, join(root, 'opt', name), { recursive: true })
    const values = {
      NAME: name,
      TITLE: identity.title,
      TITLE_IN_XML: esc(identity.title),
      DESCRIPTION: identity.description,
      SCHEME: identity.scheme,
      WINDOW_CLASS: identity.windowClass,
      VERSION: version,
      MAINTAINER: maintainer,
      DEPENDS: (await dependencies()).join(', '),
      KILOBYTES: String(Number.parseInt(await outputOf(['du', '-sk', '--apparent-size', root]), 10)),
    }
    const put = (path: string, content: string | Uint8Array, mode?: number) =>
      writeWholeFile(join(root, path), content, { mode, flush: false })
    const template = (file: string) => filledIn(readFileSync(join(import.meta.dirname, 'debian', file), 'utf8'), values)

    put('DEBIAN/control', template('control'))
    for (const script of ['postinst', 'postrm']) put(`DEBIAN/${script}`, template(script), 0o755)
    put(`opt/${name}/resources/apparmor-profile`, template('apparmor-profile'))
    put(`opt/${name}/resources/install-update`, template('install-update.sh'), 0o755)
    put(`usr/share/polkit-1/actions/${name}.policy`, template('update.policy'))
    put(`usr/share/applications/${name}.desktop`, template('entry.desktop'))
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
