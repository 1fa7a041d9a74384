import { type BuildSettings, PUBLIC_MAP_TILES, PUBLIC_SITE_ICONS } from '@quendal/settings'
import { JsonFields } from './json-fields'

const KEY_BYTES = 32

const isOrigin = (value: string) => value.startsWith('https:') && URL.parse(value)?.origin === value
const isKey = (value: string) => Buffer.from(value, 'base64').length === KEY_BYTES

/** The settings of a real release, from a JSON file. A mistake in them could not be mended by an update. */
export function readReleaseSettings(file: string): BuildSettings {
  const fields = new JsonFields(file)
  const origin = (name: keyof BuildSettings) =>
    fields.text(name, 'an https origin, as in "https://www.example.com"', isOrigin)
  const text = (name: keyof BuildSettings) => fields.text(name)
  const settings = {
    web: origin('web'),
    database: origin('database'),
    chat: origin('chat'),
    releaseSite: origin('releaseSite'),
    files: origin('files'),
    publicFiles: origin('publicFiles'),
    filesBucket: text('filesBucket'),
    publishableKey: text('publishableKey'),
    oauthClientId: text('oauthClientId'),
    apexDomain: text('apexDomain'),
    productionDatabaseHost: text('productionDatabaseHost'),
    pageKey: fields.text('pageKey', 'what "tools/release keys" prints', isKey),
    localTrust: null,
    siteIcons: PUBLIC_SITE_ICONS,
    mapTiles: PUBLIC_MAP_TILES,
  }
  fields.check()
  return settings
}
