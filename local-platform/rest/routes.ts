/*
 * Answers REST requests by turning each into one SQL statement that runs in a transaction as the
 * caller. The token is judged first, so an expired or foreign one is refused before the request is
 * planned. Then `planOf` makes a plan from the request and the catalog, the database runs it, and
 * `responseOf` turns the single outcome row into status, headers and body. Refusals from planning,
 * from the checks on the outcome and from the database meet in one catch.
 */
import { messages } from '@electric-sql/pglite'
import { Hono } from 'hono'
import { callerOf, VISITOR } from '../auth/caller'
import { bearerOf } from '../auth/tokens'
import type { Services } from '../services'
import { beyondLastRow, expiredToken, notOneRow, RestError, tooManyAffected } from './errors'
import { type Plan, planOf, SINGLE_OBJECT } from './request'
import type { Outcome } from './sql/plan'

export function errorResponse(error: RestError, signedIn: boolean, headers?: Record<string, string>): Response {
  return Response.json(error.body, { status: error.status(signedIn), headers })
}

function responseOf({ kind, offset, single }: Plan, { body, rows, total }: Outcome): Response {
  // With offset 20, 10 rows and a total of 45 the range reads `20-29/45` and the status is 206.
  // Without a count the total is `*`, and so is the range when no row came back.
  const hasRange = rows > 0 && kind !== 'insert' && kind !== 'delete'
  const range = { 'content-range': `${hasRange ? `${offset}-${offset + rows - 1}` : '*'}/${total ?? '*'}` }
  // An offset equal to the total still passes, with no rows; only one beyond it is refused.
  if (total !== null && offset > total) return errorResponse(beyondLastRow(offset, total), true, range)
  const partial = total !== null && rows < total
  const status = kind === 'insert' ? 201 : body === null ? 204 : partial ? 206 : 200
  const type = body !== null && { 'content-type': `${single ? SINGLE_OBJECT : 'application/json'}; charset=utf-8` }
  return new Response(body, { status, headers: { ...range, ...type } })
}

/** The REST service, beneath `/rest/v1`. */
export function restRoutes({ database, catalog, tokens }: Services) {
  return new Hono().all('/:path{.*}', async (c) => {
    const caller = await callerOf(tokens, bearerOf(c.req.header('authorization')))
    if (caller === 'expired') return errorResponse(expiredToken(), false)
    if (caller === 'foreign')
      return errorResponse(new RestError('PGRST301', 'No suitable key or wrong key type'), false)
    try {
      const { method, url, headers } = c.req.raw
      const request = {
        method,
        headers,
        path: c.req.param('path'),
        parameters: new URL(url).searchParams,
        body: await c.req.text(),
      }
      const plan = planOf(request, await catalog.read())
      const told = { ...c.req.header(), host: new URL(url).host }
      return await database.as({ ...caller, headers: told }, plan.access, async (transaction) => {
        const [outcome] = (await transaction.query<Outcome>(plan.sql, [...plan.parameters])).rows
        // Thrown inside the transaction, so that a write which met several rows is taken back.
        if (!outcome || (plan.single && outcome.rows !== 1)) throw notOneRow(outcome?.rows ?? 0)
        // A plan without `mostAffected` has no limit. Throwing here, before the transaction ends,
        // takes the write back too.
        if (outcome.rows > (plan.mostAffected ?? Number.POSITIVE_INFINITY)) throw tooManyAffected(outcome.rows)
        return responseOf(plan, outcome)
      })
    } catch (error) {
      // The database's own code, message, detail and hint reach the client; an error of any other
      // kind is thrown on.
      const refusal =
        error instanceof messages.DatabaseError
          ? new RestError(error.code ?? 'XX000', error.message, error.detail, error.hint)
          : error
      if (!(refusal instanceof RestError)) throw error
      return errorResponse(refusal, caller !== VISITOR)
    }
  })
}
