/*
 * Keeps the accounts in `auth.users` and turns them into the form that the auth service answers
 * with. Lookups by address use `normalEmail`, so case and outer spaces make no difference. New
 * passwords pass through `strongHash`, and a person can sign in with one only after `confirm` has
 * set the confirmation time.
 */
import type { Database } from '../database'
import { hashPassword, passwordMatches } from './passwords'
import { AuthRefusal } from './refusal'

export interface Person {
  readonly id: string
  readonly email: string
  readonly name: string
  readonly confirmed_at: Date | null
  readonly created_at: Date
}

export type User = ReturnType<typeof userOf>

/** A person as the auth service tells of them. */
export function userOf({ id, email, name, confirmed_at, created_at }: Person) {
  return {
    id,
    email,
    aud: 'authenticated',
    role: 'authenticated',
    is_anonymous: false,
    email_confirmed_at: confirmed_at?.toISOString() ?? null,
    created_at: created_at.toISOString(),
    app_metadata: { provider: 'email', providers: ['email'] },
    user_metadata: { full_name: name },
    identities: [{ id, user_id: id, provider: 'email', identity_data: { sub: id, email } }],
  }
}

export const normalEmail = (email: string) => email.trim().toLowerCase()

/**
 * A loose check of form: one `@`, no spaces inside, and a dot with something on both sides of it
 * in the domain. The result is already normalised.
 */
export function checkedEmail(email: string): string {
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email.trim())) throw new AuthRefusal('email_address_invalid')
  return normalEmail(email)
}

function strongHash(password: string): Promise<string> {
  // Seven characters are refused and eight pass. This comes before the slow hashing.
  if (password.length < 8) throw new AuthRefusal('weak_password')
  return hashPassword(password)
}

export class People {
  constructor(private readonly database: Database) {}

  withEmail(email: string) {
    return this.database.row<Person & { password_hash: string }>('select * from auth.users where email = $1', [
      normalEmail(email),
    ])
  }

  async withPassword(email: string, password: string): Promise<Person> {
    const person = await this.withEmail(email)
    // An unknown address and a wrong password get the same refusal. Confirmation is checked
    // afterwards, so only somebody with the right password learns that it is lacking.
    if (!person || !(await passwordMatches(password, person.password_hash)))
      throw new AuthRefusal('invalid_credentials')
    if (!person.confirmed_at) throw new AuthRefusal('email_not_confirmed')
    return person
  }

  /** Nothing when the address is taken. One that was never confirmed is not taken: it gets the new password. */
  async register(email: string, password: string): Promise<Person | undefined> {
    // For a confirmed address the conflict clause updates nothing and returns no row, hence
    // undefined. An unconfirmed person keeps id and name and only gets the new hash. The first
    // name comes from the part before the `@`: `new.user` becomes `New.User`.
    return this.database.row<Person>(
      `insert into auth.users (email, name, password_hash) values ($1, initcap(split_part($1, '@', 1) collate "C"), $2)
       on conflict (email) do update set password_hash = $2 where users.confirmed_at is null returning *`,
      [checkedEmail(email), await strongHash(password)],
    )
  }

  confirm(email: string): Promise<Person | undefined> {
    // `coalesce` keeps the time of the first confirmation when a later code, such as one for
    // recovery, confirms again.
    return this.database.row<Person>(
      'update auth.users set confirmed_at = coalesce(confirmed_at, now()) where email = $1 returning *',
      [normalEmail(email)],
    )
  }

  async setPassword(id: string, password: string): Promise<void> {
    // A weak password throws before the update starts, so the old one stays in force.
    await this.database.rows('update auth.users set password_hash = $2 where id = $1', [id, await strongHash(password)])
  }
}
