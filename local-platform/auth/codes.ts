import type { Database } from '../database'
import type { Lives } from '../lives'
import { digestOf, newSecret } from './secrets'

/** What a code of each purpose is bound to. */
interface Facts {
  oauth: { personId: string; challenge: string; redirectUri: string }
  land: { personId: string; challenge: string; app: string | null }
  carry: { sessionId: string; host: string }
}

/** Codes of one use, which carry a sign-in from one place to another. */
export class Codes {
  constructor(
    private readonly database: Database,
    private readonly lives: Readonly<Lives>,
  ) {}

  async issue<Purpose extends keyof Facts>(purpose: Purpose, facts: Facts[Purpose]): Promise<string> {
    const code = newSecret()
    await this.database.rows(`insert into auth.codes values ($1, $2, $3, now() + $4 * interval '1 second')`, [
      digestOf(code),
      purpose,
      facts,
      this.lives.signInCode,
    ])
    return code
  }

  /** Only somebody who shows what the code is bound to uses it up, so a wrong guess spoils nobody's sign-in. */
  async redeem<Purpose extends keyof Facts>(
    purpose: Purpose,
    code: string,
    shown: Partial<Facts[Purpose]>,
  ): Promise<Facts[Purpose] | 'refused' | 'expired'> {
    const found = await this.database.row<{ facts: Facts[Purpose]; spent: boolean }>(
      `update auth.codes set used = true where digest = $1 and purpose = $2 and facts @> $3
       returning facts, old.used or expires_at <= now() as spent`,
      [digestOf(code), purpose, shown],
    )
    if (!found) return 'refused'
    return found.spent ? 'expired' : found.facts
  }
}
