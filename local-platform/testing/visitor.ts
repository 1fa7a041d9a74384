import { CookieJar } from 'tough-cookie'
import { labelOf } from '../hosts'
import type { Platform } from '../start'

interface Visited {
  /** Where the visit ended. */
  readonly address: string
  /** Zero when that is outside the platform (a signed-in link, a loopback address): it is not asked. */
  readonly status: number
  readonly text: string
  /** Every address asked on the way. */
  readonly hops: readonly string[]
}

const MAX_HOPS = 20

/** A browser without a window: it keeps cookies, follows redirects and sends forms. */
export class Visitor {
  readonly jar = new CookieJar()

  constructor(private readonly platform: Pick<Platform, 'fetch'>) {}

  /** One request with the cookies. A redirect is not followed. */
  async fetch(address: string, init: RequestInit = {}): Promise<Response> {
    const headers = new Headers(init.headers)
    headers.set('cookie', await this.jar.getCookieString(address))
    const response = await this.platform.fetch(address, { ...init, headers: [...headers], redirect: 'manual' })
    for (const line of response.headers.getSetCookie()) await this.jar.setCookie(line, address)
    return response
  }

  async open(address: string, form?: Record<string, string>): Promise<Visited> {
    const hops: string[] = []
    let next = new URL(address)
    while (next.protocol === 'https:' && labelOf(next.href)) {
      const init = form && hops.length === 0 ? { method: 'POST', body: String(new URLSearchParams(form)) } : {}
      if (hops.push(next.href) > MAX_HOPS) throw new Error(`${address} redirects without end.`)
      const response = await this.fetch(next.href, init)
      const text = await response.text()
      const onward = response.headers.get('location') ?? /http-equiv="refresh" content="0; url=([^"]+)"/.exec(text)?.[1]
      if (!onward) return { address: next.href, status: response.status, text, hops }
      next = new URL(onward, next)
    }
    return { address: next.href, status: 0, text: '', hops }
  }

  /** Opens a connect, authorize or sign-in address and signs in when asked. Answers where the browser is sent on to. */
  async signIn(
    address: string,
    { email, password }: { readonly email: string; readonly password: string },
  ): Promise<string> {
    const page = await this.open(address)
    return page.text.includes('<form') ? (await this.open(page.address, { email, password })).address : page.address
  }
}
