import type { Mail } from '../auth/mails'
import type { Session } from '../auth/sessions'
import type { DemoPerson } from '../demo'
import type { HostLabel } from '../hosts'
import type { Lives } from '../lives'
import type { StreamFault } from './stream-faults'

export interface RequestMatch {
  readonly host?: HostLabel
  /** This path and everything beneath it, on whole segments: `/rest/v1`, `/rest/v1/rpc/my_orgs`. */
  readonly path?: string
  /** A piece of the query, such as `mine=1`. */
  readonly query?: string
  /** Without one, every method but a browser's preflight (`OPTIONS`). */
  readonly method?: string
}

export type FaultAnswer =
  /** No answer until `release()`. With `after`, the work is done first. */
  | { readonly kind: 'hang'; readonly when?: 'before' | 'after' }
  /** The connection is cut, before or after the work was done. */
  | { readonly kind: 'cut'; readonly when: 'before' | 'after' }
  /** A text body goes as it is, any other as JSON. */
  | {
      readonly kind: 'status'
      readonly status: number
      readonly body?: unknown
      readonly headers?: Record<string, string>
    }
  /** What a captive portal answers; status 200 unless given. */
  | { readonly kind: 'web-page'; readonly status?: number }
  | { readonly kind: 'security-check' }
  | { readonly kind: 'drain' }
  /** The real answer, its `Content-Range` ending in `*`. */
  | { readonly kind: 'unknown-total' }
  /** The real answer, whose lines are spoilt. */
  | StreamFault
  /** The REST service's refusal for a code (`PGRST303`, `PGRST002`, `40001`, …), in its usual words and status. */
  | { readonly kind: 'database-error'; readonly code: string; readonly message?: string; readonly details?: string }

export interface Fault extends RequestMatch {
  readonly answer: FaultAnswer
  /** Once, unless given. */
  readonly times?: number | 'always'
  /** How many matching requests pass first. */
  readonly skip?: number
}

export interface SeenRequest {
  readonly host: HostLabel
  readonly method: string
  readonly path: string
  /** With its `?`, or empty. */
  readonly query: string
  /** Names in lower case. */
  readonly headers: Readonly<Record<string, string>>
  readonly body: string
  /** Null while it is unanswered, and when it was cut. */
  status: number | null
}

export interface AppChange {
  readonly name?: string
  readonly chat?: boolean
  /** False makes it answer 404 and leave every list; true brings it back. */
  readonly published?: boolean
}

/** What tests, benchmarks and tools may do to a running platform. */
export interface Control {
  /** Of several faults that match, the one added first is used up first. */
  addFault(fault: Fault): Promise<void>
  clearFaults(): Promise<void>
  /** Lets the requests that hang go on. */
  release(): Promise<void>
  /** Oldest first. A request stands here from the moment it arrives. */
  requests(match?: RequestMatch): Promise<SeenRequest[]>
  clearRequests(): Promise<void>
  setLives(lives: Partial<Lives>): Promise<void>
  /** Registers a further redirect address for the OAuth client, for a test that listens on a free port. */
  allowRedirect(address: string): Promise<void>
  /** No faults, no requests seen, the usual lives; what hangs is cut. Data and sessions stay. */
  reset(): Promise<void>
  /** Newest first. */
  mails(to?: string): Promise<Mail[]>
  /** One statement, as the database's owner. New tables and functions are served at once. */
  sql<Row = Record<string, unknown>>(statement: string, parameters?: readonly unknown[]): Promise<Row[]>
  /** A new session, without a request that would be counted. `life` is its access token's, in seconds. */
  session(person: { readonly email: string }, life?: number): Promise<Session>
  /** Somebody new, without organization or apps, for a test that changes a password. */
  addPerson(options?: { readonly confirmed?: boolean }): Promise<DemoPerson>
  /** Also gives the app a new revision. */
  changeApp(id: string, change: AppChange): Promise<void>
}

/** One use of `Control`, as it travels. */
export interface ControlCall {
  readonly name: string
  readonly parameters: readonly unknown[]
}

export type ControlAnswer = { readonly value?: unknown } | { readonly error: string }
