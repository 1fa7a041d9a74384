/*
 * Opens the database and builds upon it the one set of services that the hosts share. The database
 * comes first and the tokens before the sessions, as each is handed to what follows.
 */
import { Codes } from './auth/codes'
import { Mails } from './auth/mails'
import { People } from './auth/people'
import { Sessions } from './auth/sessions'
import { Tokens } from './auth/tokens'
import { Database } from './database'
import { USUAL_LIVES } from './lives'
import { Catalog } from './rest/catalog'
import { Apps } from './web/apps/store'

/** What the hosts of one platform share. */
export type Services = Awaited<ReturnType<typeof openServices>>

export async function openServices(dataFolder: string | undefined) {
  const database = await Database.open(dataFolder)
  await database.rows('select private.count_demo_dates_from_now()')
  // A copy, so that a change to this platform's lives leaves `USUAL_LIVES` alone. Sessions, codes
  // and mails are all given this same object.
  const lives = { ...USUAL_LIVES }
  const tokens = await Tokens.open(database)
  const people = new People(database)
  return {
    database,
    lives,
    tokens,
    people,
    sessions: new Sessions(database, tokens, lives),
    codes: new Codes(database, lives),
    mails: new Mails(database, people, lives),
    catalog: new Catalog(database),
    apps: new Apps(database),
    /** Registered for the OAuth client: a packaged copy's address, and that of one in development. */
    redirectUris: new Set(['http://localhost:22170/auth/callback', 'http://localhost:22270/auth/callback']),
  }
}
