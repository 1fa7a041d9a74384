import { sessionCredentials } from '@quendal/auth/custody/credentials'
import { renewAccessToken } from '@quendal/auth/custody/renewal'
import type { WireAnswer, WireError } from '../rest/answer'
import { intercepted } from '../rest/intercept'

type Refusal = Partial<WireError> | null | undefined

/** Whether the database refused because nobody was signed in. Such a refusal says nothing of what a person may do. */
export function isMissingSessionError(error: Refusal, status?: number): boolean {
  if (!error) return false
  if (error.code === 'PGRST301' || error.code === 'PGRST303' || error.code === '28000') return true
  const message = error.message ?? ''
  if (/^not authenticated/i.test(message)) return true
  return status === 401 && error.code === '42501' && /^permission denied for (function|schema) /i.test(message)
}

export function isExpiredTokenError(error: Refusal, status?: number): boolean {
  if (!error) return false
  return error.code === 'PGRST303' || (status === 401 && /jwt expired/i.test(error.message ?? ''))
}

/**
 * Whether another token may do better: this one has expired, or was signed with a key that the database no longer has.
 * The same code without that status says that no token was sent.
 */
export const isRefusedTokenError = (error: Refusal, status?: number): boolean =>
  isExpiredTokenError(error, status) || (status === 401 && error?.code === 'PGRST301')

export class SessionUnavailableError extends Error {
  override readonly name = 'SessionUnavailableError'
  readonly code = 'PGRST301'

  constructor() {
    super('Your session expired')
  }
}

interface SessionSource {
  getSession(): Promise<{
    readonly data: { readonly session: { readonly access_token: string } | null }
    readonly error?: unknown
  }>
}

interface SessionRetryOptions {
  /** Where the session is read and renewed. A function, so that the client of the moment is reached. */
  readonly client?: () => unknown
  /** Where it is read when there is no client. Such a runner never renews. */
  readonly auth?: SessionSource
  readonly log?: (...line: [message: string, detail?: unknown]) => void
  readonly retryOn?: (error: WireError | null, status: number) => boolean
  /** Throw before anything is sent when there is no session. */
  readonly requireSession?: boolean
}

interface RetriedAnswer extends WireAnswer {
  readonly retried: boolean
  readonly sessionRecovered: boolean
}

/** Sends the request, again at each call. It must be safe to send it twice. */
type Send = () => PromiseLike<WireAnswer>

/** `answered` is a first answer that the caller already has, to a request sent at `answeredSentAt`. */
export type SessionRetry = (run: Send, answered?: WireAnswer, answeredSentAt?: number) => Promise<RetriedAnswer>

const NO_SESSION = '[authRetry] an operation reached the database with no authenticated session'

/** Repeats a request once, and only when its session was missing. Repeating any refusal would flood the server. */
export function createSessionRetry(options: SessionRetryOptions): SessionRetry {
  const { client, auth, retryOn = isMissingSessionError, requireSession = true } = options
  const log = options.log ?? ((...line) => console.error(...line))
  const renewOnce = client && oneRenewalPerExpiry(client)

  async function readSession(): Promise<{ token?: string; error?: unknown }> {
    if (client) return { token: (await sessionCredentials(client()).get())?.accessToken }
    if (!auth) throw new Error('createSessionRetry needs `client` or `auth`')
    const { data, error } = await auth.getSession()
    return error ? { error } : { token: data.session?.access_token }
  }

  return async (run, answered, answeredSentAt) => {
    if (requireSession && !answered && !(await readSession()).token) throw new SessionUnavailableError()
    const sentAt = (answered && answeredSentAt) ?? Date.now()
    const first = answered ?? (await run())
    const asItCame = { ...first, retried: false, sessionRecovered: false }
    if (!retryOn(first.error, first.status)) return asItCame

    const renewed = isRefusedTokenError(first.error, first.status) && (await renewOnce?.(sentAt))
    const session = renewed ? { token: renewed } : await readSession()
    if (!session.token) {
      log(
        `${NO_SESSION} and the session could NOT be recovered — the user is signed out or their session expired. The operation was not retried.`,
        session.error ?? first.error,
      )
      return asItCame
    }
    log(
      `${NO_SESSION}; the session re-resolved and the operation is being retried once. This is a recovery firing, which means a real session-availability bug got past the proactive layer.`,
    )
    return { ...(await run()), retried: true, sessionRecovered: true }
  }
}

function oneRenewalPerExpiry(client: () => unknown): (sentAt: number) => Promise<string | null> {
  let underWay: Promise<string | null> | undefined
  let last: { readonly endedAt: number; readonly token: string | null } | undefined
  return async (sentAt) => {
    if (underWay) return underWay
    // The request was sent before that renewal ended, so the renewed token is all that it needs.
    if (last && last.endedAt >= sentAt) return last.token
    underWay = renewAccessToken(client()).then((token) => {
      last = { endedAt: Date.now(), token }
      underWay = undefined
      return token
    })
    return underWay
  }
}

/** Wraps a request, and all that its methods return, so that awaiting it goes through the runner. */
export function retryingBuilder<Request extends PromiseLike<WireAnswer>>(
  request: Request,
  runner: (run: Send) => Promise<WireAnswer & Partial<RetriedAnswer>>,
): Request {
  return intercepted(request, (method, args, run, target) => {
    if (method !== 'then') return run(args)
    return runner(() => target as Request)
      .then(({ retried: _retried, sessionRecovered: _recovered, ...answer }) => answer)
      .then(...(args as Parameters<Request['then']>))
  })
}
