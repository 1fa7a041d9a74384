/*
 * Keeps cookie jars by profile name and answers the cookie and profile requests from them. A jar
 * is opened at its first use, from the profile's folder if a file is there, and then moves between
 * in use and resting. Lifetimes go by the fake clock: `store` turns ages into dates, `#sentTo`
 * leaves out what has expired, and `#keep` writes the lasting cookies to disk. The cookie handlers
 * ask the test's script first, so a throw there leaves the jar untouched.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { CookieJar, Cookie as JarCookie } from 'tough-cookie'
import type { Clock, Cookie } from '../../port'
import type { HandlersOf, ProfilePlace, ToHost } from '../../wire'
import type { FakeComputer } from '../computer'

const JAR_FILE = 'cookies.json'

/**
 * Translates to the port's form. A cookie for its host alone keeps the plain domain, others get a
 * leading dot; a date of 1500 ms becomes 1 second, and a session cookie has no `expires` at all.
 */
function toCookie(cookie: JarCookie): Cookie {
  const { key: name, value, secure, httpOnly, sameSite, expires } = cookie
  const hostOnly = cookie.hostOnly === true
  return {
    name,
    value,
    domain: `${hostOnly ? '' : '.'}${cookie.domain}`,
    hostOnly,
    path: cookie.path ?? '/',
    secure,
    httpOnly,
    sameSite: sameSite === 'none' || sameSite === 'strict' ? sameSite : 'lax',
    ...(expires instanceof Date && { expires: Math.floor(expires.getTime() / 1000) }),
  }
}

/** As the port calls it, which knows nothing of how often it was emptied. */
const asKnown = ({ name }: ProfilePlace) => name.replace(/#\d+$/, '')

/** Cookie jars that expire by the fake clock. As in the engine, a kept profile's lasting cookies are on disk at once. */
export class FakeProfiles {
  readonly #jars = new Map<string, CookieJar>()
  readonly #resting = new Map<string, CookieJar>()
  readonly #clock: Clock

  constructor(clock: Clock) {
    this.#clock = clock
  }

  get count(): number {
    return this.#jars.size
  }

  /**
   * Moves a resting jar back into use with its cookies, session cookies included. Without a folder
   * or a saved file the jar starts out empty.
   */
  open({ name, folder }: ProfilePlace): CookieJar {
    let jar = this.#jars.get(name) ?? this.#resting.get(name)
    if (!jar) {
      const file = folder && join(folder, JAR_FILE)
      jar = file && existsSync(file) ? CookieJar.deserializeSync(readFileSync(file, 'utf8')) : new CookieJar()
    }
    this.#jars.set(name, jar)
    this.#resting.delete(name)
    return jar
  }

  cookiesFor(profile: ProfilePlace, address: string): readonly Cookie[] {
    return this.#sentTo(profile, address).map(toCookie)
  }

  store(profile: ProfilePlace, address: string, lines: readonly string[]): boolean {
    const taken = lines.map((line) => {
      const cookie = JarCookie.parse(line)
      if (!cookie) return false
      // The age is replaced by a date, because the jar would count it from the real time. With the
      // clock at 1,000,000 ms, an age of 60 expires at 1,060,000.
      if (typeof cookie.maxAge === 'number') cookie.expires = new Date(this.#clock.now() + cookie.maxAge * 1000)
      cookie.maxAge = null
      return this.open(profile).setCookieSync(cookie, address, { ignoreError: true }) !== undefined
    })
    this.#keep(profile)
    // A line that cannot be parsed or is refused makes the result false, but the others are stored
    // all the same.
    return taken.every(Boolean)
  }

  handlers(computer: FakeComputer): HandlersOf<ToHost, 'cookies' | 'profile'> {
    return {
      'cookies.get': ({ profile, address }) => {
        computer.onCookies('get', asKnown(profile))
        return this.cookiesFor(profile, address)
      },
      'cookies.store': ({ profile, address, lines }) => {
        computer.onCookies('store', asKnown(profile))
        return this.store(profile, address, lines)
      },
      'cookies.remove': ({ profile, address, name }) => {
        computer.onCookies('remove', asKnown(profile))
        // The jar's memory store hands out its own cookie objects, so the past date takes effect
        // in the jar: `#sentTo` and `#keep` then pass the cookie over.
        for (const cookie of this.#sentTo(profile, address)) if (cookie.key === name) cookie.expires = new Date(0)
        this.#keep(profile)
      },
      'cookies.flush': ({ profile }) => computer.onCookies('flush', asKnown(profile)),
      // Pages in memory have no process to wait for.
      'profile.warm': () => {},
      'profile.release': async ({ profile }) => {
        // Forgotten before the wait, so a profile opened while the emptying goes on does not get
        // the old jar.
        this.#jars.delete(profile.name)
        this.#resting.delete(profile.name)
        await computer.onEmpty(asKnown(profile))
        computer.emptied.push(asKnown(profile))
      },
      'profile.rest': ({ profile }) => {
        // `open` takes the name out of `#resting`, so it has to run before the jar is put there.
        this.#resting.set(profile.name, this.open(profile))
        return this.#jars.delete(profile.name)
      },
    }
  }

  #sentTo(profile: ProfilePlace, address: string): readonly JarCookie[] {
    // `expire: false` keeps the jar from dropping cookies by the real time; the filter below does
    // it by the fake clock.
    const cookies = this.open(profile).getCookiesSync(address, { expire: false, sort: true })
    // The jar takes `*.localhost` for secure even over http; the engine does not.
    return cookies.filter(
      ({ expires, secure }) =>
        (!secure || address.startsWith('https:')) && (!(expires instanceof Date) || +expires > this.#clock.now()),
    )
  }

  #keep(profile: ProfilePlace): void {
    const all = this.open(profile).serializeSync()
    if (profile.folder === null || !all) return
    // A session cookie has no date to parse, which gives NaN, and the comparison is false: it
    // stays in memory and is not written.
    const lasting = all.cookies.filter(({ expires }) => Date.parse(String(expires)) > this.#clock.now())
    mkdirSync(profile.folder, { recursive: true })
    writeFileSync(join(profile.folder, JAR_FILE), JSON.stringify({ ...all, cookies: lasting }))
  }
}
