import { errors, jwtVerify, SignJWT } from 'jose'
import type { Database } from '../database'
import { newSecret } from './secrets'

interface Claims {
  readonly sub: string
  readonly session_id: string
  readonly exp: number
  readonly [claim: string]: unknown
}

type ReadToken = { readonly is: 'valid' | 'expired'; readonly claims: Claims } | { readonly is: 'foreign' }

export const nowInSeconds = () => Math.floor(Date.now() / 1000)

export const bearerOf = (authorization: string | undefined) => /^Bearer (.+)$/i.exec(authorization ?? '')?.[1]

/** Signs and reads access tokens. The key lies in the database, so it lasts as long as the sessions do. */
export class Tokens {
  private constructor(private readonly key: Uint8Array) {}

  static async open(database: Database): Promise<Tokens> {
    const fresh = newSecret()
    const kept = await database.row<{ secret: string }>('select secret from auth.token_key')
    if (!kept) await database.rows('insert into auth.token_key (secret) values ($1)', [fresh])
    return new Tokens(Buffer.from(kept?.secret ?? fresh))
  }

  sign(claims: Claims): Promise<string> {
    // The id keeps two tokens of one second apart: callers tell a renewal by the token's change.
    const token = new SignJWT({ ...claims }).setIssuedAt().setJti(crypto.randomUUID())
    return token.setProtectedHeader({ alg: 'HS256', typ: 'JWT' }).sign(this.key)
  }

  async read(token: string): Promise<ReadToken> {
    try {
      return { is: 'valid', claims: (await jwtVerify<Claims>(token, this.key, { algorithms: ['HS256'] })).payload }
    } catch (error) {
      // The signature is checked before the time, so these claims are ours.
      return error instanceof errors.JWTExpired ? { is: 'expired', claims: error.payload as Claims } : { is: 'foreign' }
    }
  }
}
