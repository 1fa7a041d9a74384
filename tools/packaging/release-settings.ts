import { readFileSync } from 'node:fs'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { type BuildSettings, PUBLIC_MAP_TILES, PUBLIC_SITE_ICONS } from '@quendal/settings'

const KEY_BYTES = 32

/** The settings of a real release, from a JSON file. A mistake in them could not be mended by an update. */
export function readReleaseSettings(file: string): BuildSettings {
  const fields: unknown = JSON.parse(readFileSync(file, 'utf8'))
  const read = (name: keyof BuildSettings, what = 'a text', fits = (value: string) => value !== '') => {
    const value = textFieldOf(fields, name)
    if (!fits(value)) throw new Error(`In ${file}, "${name}" must be ${what}.`)
    return value
  }
  const origin = (name: keyof BuildSettings) =>
    read(name, 'an https origin', (value) => value.startsWith('https:') && URL.parse(value)?.origin === value)
  return {
    web: origin('web'),
    database: origin('database'),
    chat: origin('chat'),
    releaseSite: origin('releaseSite'),
    files: origin('files'),
    publicFiles: origin('publicFiles'),
    filesBucket: read('filesBucket'),
    publishableKey: read('publishableKey'),
    oauthClientId: read('oauthClientId'),
    apexDomain: read('apexDomain'),
    productionDatabaseHost: read('productionDatabaseHost'),
    pageKey: read(
      'pageKey',
      'what "tools/release keys" prints',
      (key) => Buffer.from(key, 'base64').length === KEY_BYTES,
    ),
    localTrust: null,
    siteIcons: PUBLIC_SITE_ICONS,
    mapTiles: PUBLIC_MAP_TILES,
  }
}
