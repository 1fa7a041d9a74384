import { applicationId, type Brand, linkScheme } from '../../main/brand'
import { appIdFor, appKey } from '../../main/pointer'
import project from '../../package.json'

/** What a package is called on a person's computer. */
interface Identity {
  /** The name of the package, its command, its folders and its icon. */
  readonly name: string
  readonly title: string
  readonly description: string
  readonly scheme: string
  /** The desktop entry's file name, without its ending. */
  readonly entry: string
  /** The name by which the desktop recognises the application's windows. */
  readonly windowClass: string
}

export const isPackageName = (name: string) => /^[a-z0-9][a-z0-9+.-]+$/.test(name)
export const isScheme = (scheme: string) => /^[a-z][a-z0-9+.-]*$/.test(scheme)

/** The package name of a stamped build. */
export const packageNameOf = (brandId: string) => brandId.toLowerCase().replaceAll('_', '-')

/** A stamped build has one of its own, so that it installs beside the general build. */
export function identityOf(brand: Brand | null): Identity {
  const scheme = linkScheme(brand)
  if (!brand) {
    const { name, productName: title, description } = project
    return { name, title, description, scheme, entry: name, windowClass: applicationId(null) }
  }
  // These go into scripts and paths as they are.
  const name = packageNameOf(brand.app_id)
  if (!isPackageName(name)) throw new Error(`The brand's app_id cannot name a package: ${brand.app_id}`)
  if (!isScheme(scheme)) throw new Error(`The brand's scheme is no link scheme: ${scheme}`)
  const title = brand.name.replace(/[\s\\]+/g, ' ').trim()
  const windowClass = appIdFor(brand.app_id, appKey(brand.app))
  // A running copy also gives its app an entry in the person's own folder. With the same name, that one replaces this
  // one, so the menu shows the app once.
  const entry = windowClass
  return { name, title, description: `Open ${title} in a window of its own.`, scheme, entry, windowClass }
}

/** A packaged copy's folder, on its way into one of the forms. */
export interface Packing {
  readonly folder: string
  readonly identity: Identity
  readonly version: string
  /** The file to make. */
  readonly out: string
  /** Compresses quickly instead of well, for tests. */
  readonly quick?: boolean
}
