/*
 * Keeps sessions and refresh tokens in the database and builds the answer a client gets on signing
 * in. `begin` and `renew` both end in `#issue`, which checks that the session lives, stores a new
 * refresh token and has `withAccessToken` sign the access token. Only a refresh token's digest is
 * stored, so its plain text exists just in the answer. Ending a session sets `ended_at`, after
 * which `living` no longer finds it.
 */
import type { Database } from '../database'
import type { Lives } from '../lives'
import { type Person, type User, userOf } from './people'
import { AuthRefusal } from './refusal'
import { digestOf, newSecret } from './secrets'
import { nowInSeconds, type Tokens } from './tokens'

export interface Session {
  readonly access_token: string
  readonly token_type: 'bearer'
  readonly expires_in: number
  /** Seconds since the epoch. */
  readonly expires_at: number
  readonly refresh_token: string
  readonly user: User
}

export interface SignedIn {
  readonly person: Person
  readonly sessionId: string
}

export class Sessions {
  constructor(
    private readonly database: Database,
    private readonly tokens: Tokens,
    private readonly lives: Readonly<Lives>,
  ) {}

  /**
   * `life` holds for this first access token alone: `renew` passes none, so later ones get the
   * configured life.
   */
  async begin(personId: string, life?: number): Promise<Session> {
    const id = crypto.randomUUID()
    await this.database.rows('insert into auth.sessions (id, user_id) values ($1, $2)', [id, personId])
    return this.#issue(id, life)
  }

  /** A refresh token works once. */
  async renew(refreshToken: string): Promise<Session> {
    // Marks the token and learns its former state in one statement. With a separate select, two
    // renewals at once could both read `false` and both succeed.
    const found = await this.database.row<{ session_id: string; was_used: boolean }>(
      'update auth.refresh_tokens set used = true where digest = $1 returning session_id, old.used as was_used',
      [digestOf(refreshToken)],
    )
    if (!found) throw new AuthRefusal('refresh_token_not_found')
    // A used token is refused as such only while its session lives. If the session has ended,
    // `#issue` throws `session_not_found` instead. The refusal leaves the session itself running.
    if (found.was_used && (await this.living(found.session_id))) throw new AuthRefusal('refresh_token_already_used')
    return this.#issue(found.session_id)
  }

  /**
   * An unknown session and an ended one both give undefined. The person is read afresh each time,
   * so a renewed token carries the current user data.
   */
  async living(sessionId: string): Promise<SignedIn | undefined> {
    const person = await this.database.row<Person>(
      'select u.* from auth.sessions s join auth.users u on u.id = s.user_id where s.id = $1 and s.ended_at is null',
      [sessionId],
    )
    return person && { person, sessionId }
  }

  /** Who holds a token of any age, while its session lives. */
  async holderOf(accessToken: string): Promise<SignedIn | undefined> {
    const token = await this.tokens.read(accessToken)
    return token.is === 'foreign' ? undefined : this.living(token.claims.session_id)
  }

  async end({ person, sessionId }: SignedIn, scope: 'local' | 'others' | 'global'): Promise<void> {
    // Sessions that ended earlier keep their first `ended_at`. `others` spares the session that
    // asks, and `user_id` keeps every scope within one person.
    await this.database.rows(
      `update auth.sessions set ended_at = now() where user_id = $1 and ended_at is null
       and case $3 when 'local' then id = $2 when 'others' then id <> $2 else true end`,
      [person.id, sessionId, scope],
    )
  }

  /** The session with a new access token beside the given refresh token. */
  async withAccessToken({ person, sessionId }: SignedIn, refreshToken: string, life?: number): Promise<Session> {
    const user = userOf(person)
    const { id, email, aud, role, is_anonymous, app_metadata, user_metadata } = user
    const expires_in = life ?? this.lives.accessToken
    // Both figures come from one reading of the clock: at second 1000 with a life of 60, `exp` is
    // 1060 and `expires_in` 60.
    const exp = nowInSeconds() + expires_in
    const claims = { sub: id, session_id: sessionId, exp, email, aud, role, is_anonymous, app_metadata, user_metadata }
    const access_token = await this.tokens.sign(claims)
    return { access_token, token_type: 'bearer', expires_in, expires_at: exp, refresh_token: refreshToken, user }
  }

  async #issue(sessionId: string, life?: number): Promise<Session> {
    // Checked before the insert, so an ended session gains no further refresh token.
    const signedIn = await this.living(sessionId)
    if (!signedIn) throw new AuthRefusal('session_not_found')
    const refreshToken = newSecret()
    await this.database.rows('insert into auth.refresh_tokens values ($1, $2)', [digestOf(refreshToken), sessionId])
    return this.withAccessToken(signedIn, refreshToken, life)
  }
}
