export type SameSite = 'none' | 'lax' | 'strict'

export interface Cookie {
  readonly name: string
  readonly value: string
  /** Begins with a dot unless the cookie is for that host only. */
  readonly domain: string
  readonly hostOnly: boolean
  readonly path: string
  readonly secure: boolean
  readonly httpOnly: boolean
  readonly sameSite: SameSite
  /** Seconds since 1970; absent for a cookie that ends with the run. */
  readonly expires?: number
}

export interface NewCookie {
  /** The address that sets it. */
  readonly address: string
  readonly name: string
  readonly value: string
  /** Without one, the cookie is for the address's host only. */
  readonly domain?: string
  /** "/" without one. */
  readonly path?: string
  readonly secure?: boolean
  readonly httpOnly?: boolean
  readonly sameSite?: SameSite
  readonly expires?: number
}

export interface CookieJar {
  /** All that would be sent to the address, HttpOnly ones and duplicates included, in the jar's order. */
  get(address: string): Promise<readonly Cookie[]>
  /** Rejects when the address may not set such a cookie. */
  set(cookie: NewCookie): Promise<void>
  /** Removes every cookie of that name that would be sent to the address. */
  remove(address: string, name: string): Promise<void>
  /** Ends when the jar is on disk. */
  flush(): Promise<void>
}

export interface PageRequest {
  readonly address: string
  readonly kind: 'top-page' | 'frame'
  readonly pageId: number
}

export interface ProfileRequest {
  readonly method?: string
  readonly headers?: Readonly<Record<string, string>>
  readonly body?: string
  readonly signal?: AbortSignal
  /** "error" (the default) fails on a redirect; "manual" returns it, to be looked at and followed by hand. */
  readonly redirect?: 'error' | 'manual'
  /** Asked when the response has come: whether its cookies are still wanted. */
  readonly wantsCookies?: (response: Response) => boolean | Promise<boolean>
}

/**
 * `persist:<name>` is stored in `Partitions/<name>` of the data folder; any other name lives in memory. The default
 * profile, whose name is empty, is stored too.
 */
export interface Profile {
  readonly name: string
  readonly cookies: CookieJar
  /**
   * A request with this profile's cookies and no cache. The response's cookies are stored before this ends; a request
   * aborted before then stores none. The signal also ends the reading of the body.
   */
  fetch(address: string, request?: ProfileRequest): Promise<Response>
  /** The one hook that adds headers to https page loads and to their redirects; setting it replaces the last. */
  setPageLoadHeaders(hook: ((request: PageRequest) => Readonly<Record<string, string>>) | null): void
  /**
   * Takes all that it holds of a person: whatever is asked after this call finds nothing there, and nothing that comes late fills
   * it again. Its pages are emptied too, and go on with a load that was asked for. This ends when the files are deleted.
   */
  empty(): Promise<void>
  /** Starts the process for its next page, which is expected soon. Also before the application is ready. */
  warm(): void
  /**
   * Ends the process that the engine has for it, until its next use. It stays while there are pages, and so do cookies
   * without a date.
   */
  rest(): Promise<void>
}
