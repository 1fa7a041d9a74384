import { existsSync, rmSync } from 'node:fs'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { Cookie, SameSite } from '../port'

/** In the engine's own numbering. */
const SAME_SITE: readonly SameSite[] = ['none', 'lax', 'strict']

interface Row {
  readonly name: string
  readonly value: string
  readonly host: string
  readonly path: string
  readonly expiry: number
  readonly isSecure: number
  readonly isHttpOnly: number
  readonly sameSite: number
}

/** SQLite's codes for a damaged database, and for a file that is none. */
const DAMAGED: readonly unknown[] = [11, 26]

const SELECT = 'SELECT name, value, host, path, expiry, isSecure, isHttpOnly, sameSite FROM moz_cookies ORDER BY id'

/** From the most particular on: "a.b.c" is sent the cookies of ".a.b.c", "a.b.c", ".b.c" and ".c". */
function domainsOf(host: string): string[] {
  const labels = host.split('.')
  return [`.${host}`, host, ...labels.slice(1).map((_, at) => `.${labels.slice(at + 1).join('.')}`)]
}

const coversPath = (cookiePath: string, path: string) =>
  path === cookiePath || path.startsWith(cookiePath.endsWith('/') ? cookiePath : `${cookiePath}/`)

/** Those that the engine would send to the address, in its order. */
function sentTo(address: URL, rows: readonly Row[], now: number): Cookie[] {
  const domains = domainsOf(address.hostname)
  return rows
    .filter(({ expiry, isSecure }) => expiry * 1000 > now && (!isSecure || address.protocol === 'https:'))
    .filter(({ host, path }) => domains.includes(host) && coversPath(path, address.pathname))
    .sort(
      (one, other) => other.path.length - one.path.length || domains.indexOf(one.host) - domains.indexOf(other.host),
    )
    .map(({ name, value, host, path, expiry, isSecure, isHttpOnly, sameSite }) => ({
      name,
      value,
      domain: host,
      hostOnly: !host.startsWith('.'),
      path,
      secure: isSecure === 1,
      httpOnly: isHttpOnly === 1,
      sameSite: SAME_SITE[sameSite] ?? 'none',
      expires: expiry,
    }))
}

/**
 * Reads the file in which the engine keeps a profile's cookies, while the engine itself does not use it. Null when it
 * can't be read so, and the engine has to be asked.
 *
 * A power cut can damage the file. The engine would then go on without it, and keep no sign-in ever again, so it goes.
 */
export async function storedCookies(file: string, address: string, now: number): Promise<readonly Cookie[] | null> {
  if (!existsSync(file)) return []
  const { DatabaseSync } = await import('node:sqlite')
  try {
    const jar = new DatabaseSync(file, { readOnly: true })
    try {
      return sentTo(new URL(address), jar.prepare(SELECT).all() as unknown as Row[], now)
    } finally {
      jar.close()
    }
  } catch (error) {
    if (DAMAGED.includes(fieldOf(error, 'errcode'))) {
      rmSync(file, { force: true })
      return []
    }
    // It was cut off in the middle of a write, or a newer engine keeps it in another way. The engine knows how to mend that.
    return null
  }
}
