import GLib from 'gi://GLib?version=2.0'
import Soup from 'gi://Soup?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import type { Cookie, SameSite } from '../../port/profile'
import type { HandlersOf, ProfilePlace, ToHost } from '../../wire'
import { finished } from '../gjs'

const SAME_SITE: Readonly<Record<Soup.SameSitePolicy, SameSite>> = {
  [Soup.SameSitePolicy.NONE]: 'none',
  [Soup.SameSitePolicy.LAX]: 'lax',
  [Soup.SameSitePolicy.STRICT]: 'strict',
}

const toCookie = (cookie: Soup.Cookie): Cookie => ({
  name: cookie.get_name(),
  value: cookie.get_value(),
  domain: cookie.get_domain(),
  hostOnly: !cookie.get_domain().startsWith('.'),
  path: cookie.get_path(),
  secure: cookie.get_secure(),
  httpOnly: cookie.get_http_only(),
  sameSite: SAME_SITE[cookie.get_same_site_policy()],
  expires: cookie.get_expires()?.to_unix(),
})

const listed = (jar: WebKit2.CookieManager, address: string) =>
  finished(
    (done) => jar.get_cookies(address, null, done),
    (result) => jar.get_cookies_finish(result),
  )

/** Ends when the profile's network process, if it has one, has heard all that it was told before. */
export const heardAll = (jar: WebKit2.CookieManager) => listed(jar, 'https://localhost/')

/** No site can have it. */
const OUR_DOMAIN = 'alive.invalid'
/** It has no date, so a network process knows it only until it dies. */
const SIGN_OF_LIFE = Soup.Cookie.new('alive', '', OUR_DOMAIN, '/', -1)

/** A busy computer takes a moment to notice that a process has died. */
const MOST_TRIES = 100
const NEXT_TRY_MS = 10

/**
 * When the profile's network process has died, the engine lists no cookies, as if there were none, and a question for them
 * starts no other process. So an empty list counts only from a process that knows our sign.
 */
async function sentTo(jar: WebKit2.CookieManager, address: string): Promise<Soup.Cookie[]> {
  for (let tries = 1; tries <= MOST_TRIES; tries++) {
    const [cookies, signs] = await Promise.all([listed(jar, address), listed(jar, `https://${OUR_DOMAIN}/`)])
    if (cookies.length > 0 || signs.length > 0) return cookies
    if (tries > 1) await new Promise((resolve) => setTimeout(resolve, NEXT_TRY_MS))
    // This starts another process, once the death has been noticed.
    await add(jar, SIGN_OF_LIFE)
  }
  return []
}

/** Those without a date, which the engine keeps in memory alone. */
export async function passingIn(jar: WebKit2.CookieManager): Promise<Soup.Cookie[]> {
  const cookies = await finished(
    (done) => jar.get_all_cookies(null, done),
    (result) => jar.get_all_cookies_finish(result),
  )
  return cookies.filter((cookie) => cookie.get_expires() === null && cookie.get_domain() !== OUR_DOMAIN)
}

export const add = (jar: WebKit2.CookieManager, cookie: Soup.Cookie) =>
  finished(
    (done) => jar.add_cookie(cookie, null, done),
    (result) => jar.add_cookie_finish(result),
  )

const remove = (jar: WebKit2.CookieManager, cookie: Soup.Cookie) =>
  finished(
    (done) => jar.delete_cookie(cookie, null, done),
    (result) => jar.delete_cookie_finish(result),
  )

export function cookieHandlers(jarOf: (profile: ProfilePlace) => WebKit2.CookieManager): HandlersOf<ToHost, 'cookies'> {
  /** The last removal, which takes two steps: whatever was asked after it must not slip in between. */
  let removal: Promise<unknown> = Promise.resolve()
  const inTurn = <Result>(profile: ProfilePlace, use: (jar: WebKit2.CookieManager) => Promise<Result>) => {
    const jar = jarOf(profile)
    const run = () => use(jar)
    return removal.then(run, run)
  }

  return {
    'cookies.get': ({ profile, address }) => inTurn(profile, async (jar) => (await sentTo(jar, address)).map(toCookie)),
    'cookies.store': ({ profile, address, lines }) =>
      inTurn(profile, async (jar) => {
        const origin = GLib.Uri.parse(address, GLib.UriFlags.ENCODED | GLib.UriFlags.PARSE_RELAXED)
        const cookies = lines.flatMap((line) => Soup.Cookie.parse(line, origin) ?? [])
        await Promise.all(cookies.map((cookie) => add(jar, cookie)))
        return cookies.length === lines.length
      }),
    'cookies.remove'({ profile, address, name }) {
      const removed = inTurn(profile, async (jar) => {
        const named = (await sentTo(jar, address)).filter((cookie) => cookie.get_name() === name)
        await Promise.all(named.map((cookie) => remove(jar, cookie)))
      })
      removal = removed
      return removed
    },
    // The jar writes each change at once, and in order: when it has answered anything, all before is on disk.
    'cookies.flush': ({ profile }) => inTurn(profile, async (jar) => void (await heardAll(jar))),
  }
}
