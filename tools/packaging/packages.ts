import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { makeDeb } from './deb'
import { identityOf } from './identity'
import { makeOneFile } from './one-file'
import { buildPackagedCopy, type PackagedCopyOptions } from './packaged-copy'
import { checkVersion } from './version'

interface PackagesOptions extends Pick<PackagedCopyOptions, 'settings' | 'pages' | 'brand' | 'icon'> {
  readonly version: string
  /** The folder that they are put into. */
  readonly out: string
  readonly quick?: boolean
}

/** The paths of what was made. */
interface Packages {
  readonly oneFile: string
  readonly deb: string
  /** The full bundle, from whose release the copy gets the parts that its core leaves out. */
  readonly pages: string
}

/** Builds a packaged copy, and makes both forms from its one folder. */
export async function makePackages(options: PackagesOptions): Promise<Packages> {
  const { version, settings, brand, quick } = options
  checkVersion(version)
  const identity = identityOf(brand)
  const out = resolve(options.out)
  const made: Packages = {
    // A version in its name would soon be wrong, since the file updates itself.
    oneFile: join(out, `${identity.name}.AppImage`),
    deb: join(out, `${identity.name}_${version}_amd64.deb`),
    pages: join(out, `pages-${options.pages.version}`),
  }
  const scratch = mkdtempSync(join(tmpdir(), 'orvek-package-'))
  try {
    const packing = { folder: join(scratch, 'copy'), identity, version, quick }
    mkdirSync(out, { recursive: true })
    await buildPackagedCopy({ ...options, folder: packing.folder, pagesTo: made.pages })
    await Promise.all([
      makeOneFile({ ...packing, out: made.oneFile }),
      makeDeb({
        ...packing,
        out: made.deb,
        maintainer: `Quendal <support@${settings.apexDomain}>`,
        updateKey: settings.pageKey,
        homepage: settings.web,
      }),
    ])
    return made
  } finally {
    rmSync(scratch, { recursive: true, force: true })
  }
}
