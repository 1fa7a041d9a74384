// What is fixed when a copy is built: addresses, keys, certificates. Everybody may read it.

/** The local platform's certificates, as PEM text. They are trusted for `*.localhost` names only. */
export interface LocalTrust {
  readonly authority: string
  /** The server's own. The browser engine wants this one, and each host by the full name it lists. */
  readonly certificate: string
}

/** What is fixed when a copy is built. Nothing here is secret. Addresses are origins. */
export interface BuildSettings {
  readonly web: string
  readonly database: string
  readonly chat: string
  readonly releaseSite: string
  /** The server of people's files, and that of the files that anybody may see. */
  readonly files: string
  readonly publicFiles: string
  /** The name of the S3 bucket that people's files lie in. */
  readonly filesBucket: string
  readonly publishableKey: string
  readonly oauthClientId: string
  /** The domain under which web site and chat share their cookies. */
  readonly apexDomain: string
  /** The database host that a test run must never write to. */
  readonly productionDatabaseHost: string
  /** The public half of the Ed25519 key that signs page bundles and updates; empty trusts nothing. */
  readonly pageKey: string
  readonly localTrust: LocalTrust | null
  readonly siteIcons: SiteIconServices
  /** Where the pictures of street maps lie, with `{z}`, `{x}` and `{y}` for their zoom and place. */
  readonly mapTiles: string
}

/** The origins of two services that know the icons of web sites. */
interface SiteIconServices {
  /** Answers at `/s2/favicons?domain=…`. */
  readonly byQuery: string
  /** Answers at `/ip3/….ico`. */
  readonly byPath: string
}

/** Every real copy asks these; they want no key. */
export const PUBLIC_SITE_ICONS: SiteIconServices = {
  byQuery: 'https://www.google.com',
  byPath: 'https://icons.duckduckgo.com',
}

/** Every real copy draws its maps with these. They are refused to whoever doesn't say where they are shown. */
export const PUBLIC_MAP_TILES = 'https://tile.openstreetmap.org/{z}/{x}/{y}.png'

export const LOCAL_APEX = 'orvek.localhost'
export const LOCAL_PLATFORM_PORT = 22443

/** The settings of a copy that talks to the local platform on this port. */
export function localSettings(port: number): BuildSettings {
  const origin = (name: string) => `https://${name}.${LOCAL_APEX}:${port}`
  return {
    web: origin('www'),
    database: origin('database'),
    chat: origin('chat'),
    releaseSite: origin('releases'),
    files: origin('files'),
    publicFiles: origin('cdn'),
    filesBucket: 'orvek-user-files',
    publishableKey: 'sb_publishable_local_platform_demonstration_01',
    oauthClientId: '7c1d5a52-3f0e-4b8a-9d64-0a5e2b9c41f7',
    apexDomain: LOCAL_APEX,
    productionDatabaseHost: 'database.orvek.example',
    pageKey: '',
    localTrust: null,
    siteIcons: { byQuery: origin('elsewhere'), byPath: origin('elsewhere') },
    mapTiles: `${origin('elsewhere')}/tiles/{z}/{x}/{y}.png`,
  }
}

/** Put in by the bundler; absent where the source runs as it is (tests, tools). */
declare const __BUILD_SETTINGS__: BuildSettings | undefined

export const settings: BuildSettings =
  typeof __BUILD_SETTINGS__ === 'undefined' ? localSettings(LOCAL_PLATFORM_PORT) : __BUILD_SETTINGS__
