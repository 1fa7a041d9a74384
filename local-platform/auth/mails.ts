/*
 * Issues six-digit codes for sign-up and recovery and checks them when they come back. The methods
 * that ask for a mail end in `#send`, which stores it as a row of `auth.mails`; `verify` spends
 * such a row and confirms the person, and `list` reads the rows. Two of the lives steer this: how
 * long a code holds, and how soon an address can get another mail.
 */
import { randomInt } from 'node:crypto'
import type { Database } from '../database'
import type { Lives } from '../lives'
import { checkedEmail, normalEmail, type People, type Person } from './people'
import { AuthRefusal } from './refusal'

export interface Mail {
  readonly to: string
  readonly type: 'signup' | 'recovery'
  /** Six digits. */
  readonly code: string
  /** Where a recovery mail's button leads. */
  readonly link: string | null
}

/** Everything that goes by a mailed code. Nothing leaves this computer: the web site's mail page shows it. */
export class Mails {
  constructor(
    private readonly database: Database,
    private readonly people: People,
    private readonly lives: Readonly<Lives>,
  ) {}

  /** Nothing, and no mail, when the address is taken. */
  async signUp(email: string, password: string): Promise<Person | undefined> {
    const person = await this.people.register(email, password)
    if (person) await this.#send(person, 'signup', null)
    return person
  }

  async resend(email: string): Promise<void> {
    const person = await this.people.withEmail(checkedEmail(email))
    // An unknown or already confirmed address ends quietly, just like a mail that was sent. Only a
    // malformed address or one mailed too recently is refused.
    if (person && !person.confirmed_at) await this.#send(person, 'signup', null)
  }

  async recover(email: string, link: string): Promise<void> {
    const person = await this.people.withEmail(checkedEmail(email))
    if (person) await this.#send(person, 'recovery', link)
  }

  /** Only the newest mail of its type counts, once. Reading it proves the address. */
  async verify(email: string, type: string, code: string): Promise<Person> {
    // Checking and spending are one statement, so two requests with the same code can't both
    // succeed. The newest mail is chosen before its code is compared: after a second mail, the
    // code of the first fails even if it was never used.
    const mail = await this.database.row(
      `update auth.mails set used = true
       where id = (select max(id) from auth.mails where recipient = $1 and type = $2)
         and code = $3 and not used and expires_at > now() returning id`,
      [normalEmail(email), type, code.trim()],
    )
    const person = mail ? await this.people.confirm(email) : undefined
    // A wrong, used, replaced or expired code and an unknown address all give this one refusal.
    if (!person) throw new AuthRefusal('otp_expired')
    return person
  }

  list(to?: string): Promise<Mail[]> {
    // Without an address, or with an empty one, the parameter is null and the mails of everybody
    // are listed, newest first.
    return this.database.rows<Mail>(
      `select recipient as "to", type, code, link from auth.mails
       where $1::text is null or recipient = $1 order by id desc`,
      [to ? normalEmail(to) : null],
    )
  }

  async #send({ email }: Person, type: Mail['type'], link: string | null): Promise<void> {
    // The insert adds nothing while the address has a mail younger than the gap. That counts mails
    // of both types, so a sign-up mail also holds back a recovery mail. The number is padded to
    // keep six digits: 42 becomes `000042`.
    const sent = await this.database.row(
      `insert into auth.mails (recipient, type, code, link, expires_at)
       select $1, $2, $3, $4, now() + $5 * interval '1 second'
       where not exists (select from auth.mails where recipient = $1 and sent_at > now() - $6 * interval '1 second')
       returning id`,
      [email, type, String(randomInt(1_000_000)).padStart(6, '0'), link, this.lives.mailedCode, this.lives.mailGap],
    )
    if (!sent) throw new AuthRefusal('over_email_send_rate_limit')
  }
}
