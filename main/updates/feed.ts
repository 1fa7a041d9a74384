import { settings } from '@quendal/settings'
import type { Brand } from '../brand'

/** Where the update feeds lie on a release site. */
export const FEEDS_PATH = 'releases/company-app'
const FEED_BASE = `${settings.releaseSite}/${FEEDS_PATH}`
export const FEED_FOLDER: Partial<Record<NodeJS.Platform, string>> = { darwin: 'mac', win32: 'win', linux: 'linux' }

/** The folder for downloads, in the person's cache folder. */
export const UPDATE_CACHE_NAME = 'company-app-updater'

const withoutLastSlashes = (address: string) => address.replace(/\/+$/, '')

/** The address of the update feed that a copy follows; null on a system that has none. */
export function updateFeed(
  env: NodeJS.ProcessEnv,
  platform: NodeJS.Platform,
  brand: Pick<Brand, 'feed'> | null,
  sharedBase = FEED_BASE,
): string | null {
  if (env.COMPANY_APP_UPDATE_FEED) return withoutLastSlashes(env.COMPANY_APP_UPDATE_FEED)
  const folder = FEED_FOLDER[platform]
  return folder ? `${withoutLastSlashes(brand?.feed ?? sharedBase)}/${folder}` : null
}
