import { parseAddress } from './places'

/** The scheme of app links, also in a stamped build (whose own scheme serves the sign-in return). */
export const LINK_SCHEME = 'vivazevora'
const APP_ID = /^[A-Za-z0-9_-]{1,64}$/

export type AppForm = 'quick' | 'built'

export interface AppPointer {
  readonly kind: 'app'
  readonly app: string
  readonly form: AppForm
  /** The link named the form, so it counts more than the one that the app was last opened in. */
  readonly formGiven?: true
}

interface SitePointer {
  readonly kind: 'site'
  readonly origin: string
}

/** What to open: one published app, or a company site. */
export type Pointer = AppPointer | SitePointer

export function isAppId(text: unknown): text is string {
  return typeof text === 'string' && APP_ID.test(text)
}

export function isAppForm(value: unknown): value is AppForm {
  return value === 'quick' || value === 'built'
}

export function quickPointer(app: string): AppPointer {
  return { kind: 'app', app, form: 'quick' }
}

export function parseAppLink(text: string): AppPointer | null {
  const url = parseAddress(text.trim())
  if (url?.protocol !== `${LINK_SCHEME}:` || url.host !== 'open') return null
  const app = url.searchParams.get('app')
  const form = url.searchParams.get('form')
  if (!isAppId(app)) return null
  if (!form) return quickPointer(app)
  return isAppForm(form) ? { kind: 'app', app, form, formGiven: true } : null
}

export function pointersInArgs(args: readonly string[]): AppPointer[] {
  return args.flatMap((arg) => parseAppLink(arg) ?? [])
}

/** A shared link is read whatever its host: the caller checks that through `sharedLinkHost`. */
export function parsePasted(text: string): Pointer | null {
  const link = parseAppLink(text)
  if (link) return link
  const url = pastedHttpsAddress(text)
  if (!url?.hostname.includes('.')) return null
  const app = sharedSegment(url)
  return isAppId(app) ? quickPointer(app) : { kind: 'site', origin: url.origin }
}

/** The host name, without a port, of a pasted `https://<host>/app/<id>`. */
export function sharedLinkHost(text: string): string | null {
  const url = pastedHttpsAddress(text)
  return url && sharedSegment(url) !== undefined ? url.hostname : null
}

function pastedHttpsAddress(text: string): URL | null {
  const trimmed = text.trim()
  const url = parseAddress(/^[A-Za-z][A-Za-z0-9+.-]*:/.test(trimmed) ? trimmed : `https://${trimmed}`)
  return url?.protocol === 'https:' ? url : null
}

function sharedSegment(url: URL): string | undefined {
  return /^\/app\/([^/]+)\/?$/.exec(url.pathname)?.[1]
}

/** The pointer to open: in the form that the link named, else in the one that the app was last opened in. */
export function withRememberedForm(pointer: Pointer, remembered?: Pointer | null): Pointer {
  if (pointer.kind === 'site') return pointer
  const form = !pointer.formGiven && remembered?.kind === 'app' ? remembered.form : pointer.form
  return { kind: 'app', app: pointer.app, form }
}

/** The key of the app with this id, in either form. */
export function appKey(app: string): string {
  return `app-${app}`
}

/** The app id in an app's key; null for any other key. */
export function appOfKey(key: string): string | null {
  const app = /^app-(.*)$/.exec(key)?.[1]
  return isAppId(app) ? app : null
}

/** Names the installed app, its storage profile, window, system entry and launcher. */
export function pointerKey(pointer: Pointer): string {
  if (pointer.kind === 'app') return appKey(pointer.app)
  const host = parseAddress(pointer.origin)?.host ?? pointer.origin
  return `site-${host.replace(/[^A-Za-z0-9.-]/g, '_')}`
}

/** Keys name files and folders to delete, and one from a damaged `apps.json` could name any. */
export function isSafeKey(key: string): boolean {
  return /^(?:app|site)-[^/\\]*$/.test(key)
}

export function assertSafeKey(key: string): void {
  if (!isSafeKey(key)) throw new Error(`company-app: ${key} is not an app's key`)
}

/**
 * What the names of an app's picture files begin with. Its face follows its key with "-face", and an id can end so too: a
 * stranger's app would else have its picture where the face of another one is.
 */
export function pictureStem(key: string): string {
  // No id has a dot.
  return /-(?:face|mac)$/.test(key) ? `${key}.` : key
}

export function linkFor(pointer: Pointer, scheme = LINK_SCHEME): string {
  if (pointer.kind === 'site') return `${pointer.origin}/`
  // A valid id comes out as it is; one from a damaged store must not add to a command line.
  return `${scheme}://open?app=${encodeURIComponent(pointer.app)}${pointer.form === 'built' ? '&form=built' : ''}`
}

/** The app's own identity with the operating system: taskbar, shortcut, desktop entry and launcher. */
export function appIdFor(bundleId: string, key: string): string {
  return `${bundleId}.${key.replace(/[^A-Za-z0-9-]/g, '-')}`
}
