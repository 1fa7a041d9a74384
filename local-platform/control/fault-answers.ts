/*
 * Builds the responses for faults that answer in the service's place. Most kinds are written out
 * directly. A database error first gets its usual words from `usualError` and then goes through
 * `errorResponse`, the REST routes' own writer, so that clients meet it in that service's form.
 */
import { beyondLastRow, expiredToken, notOneRow, RestError, unknownFunction } from '../rest/errors'
import { errorResponse } from '../rest/routes'
import type { FaultAnswer, SeenRequest } from './contract'

/**
 * Words for codes that `usualError` doesn't handle itself. A code that is missing here still
 * works, with a general sentence.
 */
const MESSAGES: Readonly<Record<string, string>> = {
  PGRST002: 'Could not query the database for the schema cache. Retrying.',
  PT409: 'This record was changed by somebody else since it was read.',
  '02000': 'This record is archived.',
  '40001': 'could not serialize access due to concurrent update',
  '40P01': 'deadlock detected',
  '55P03': 'canceling statement due to lock timeout',
  '57014': 'canceling statement due to statement timeout',
}

function usualError(code: string, { path }: SeenRequest): RestError {
  // The last segment stands for the table or function: `/rest/v1/projects` gives `projects`,
  // `/rest/v1/rpc/my_orgs` gives `my_orgs`.
  const name = path.split('/').at(-1) ?? ''
  if (code === 'PGRST303') return expiredToken()
  if (code === 'PGRST202') return unknownFunction(name, [])
  if (code === 'PGRST116') return notOneRow(0)
  if (code === 'PGRST103') return beyondLastRow(1000, 3)
  // The path tells which kind is named, as in `permission denied for function my_orgs`.
  if (code === '42501')
    return new RestError(code, `permission denied for ${path.includes('/rpc/') ? 'function' : 'table'} ${name}`)
  return new RestError(code, MESSAGES[code] ?? `The database answered ${code}.`)
}

const webPage = (title: string, status: number, headers?: Record<string, string>) =>
  new Response(`<!doctype html><title>${title}</title><h1>${title}</h1>`, {
    status,
    headers: { 'content-type': 'text/html; charset=utf-8', ...headers },
  })

/** The faults that answer in the service's place. */
type MadeUpAnswer = Exclude<FaultAnswer, { kind: 'hang' | 'cut' | 'unknown-total' | 'stream' }>

export function madeUpResponse(answer: MadeUpAnswer, request: SeenRequest): Response {
  switch (answer.kind) {
    case 'status': {
      const { body, status, headers } = answer
      // A string goes out without JSON quotes, so a test can send broken JSON or plain text.
      // `null` is not undefined and goes out as the JSON text `null`.
      return body === undefined || typeof body === 'string'
        ? new Response(body, { status, headers })
        : Response.json(body, { status, headers })
    }
    case 'web-page':
      return webPage('Sign in to this network', answer.status ?? 200)
    case 'security-check':
      return webPage('Security check', 403, { 'x-vercel-mitigated': 'challenge' })
    case 'drain':
      return Response.json(
        { message: 'This server is being replaced. Nothing was done.' },
        { status: 503, headers: { 'x-orvek-drain': 'deployment', 'retry-after': '1' } },
      )
    case 'database-error': {
      const usual = usualError(answer.code, request)
      // Message and details are replaced one by one: `PT409` with only details given keeps its
      // usual message.
      const error = new RestError(answer.code, answer.message ?? usual.message, answer.details ?? usual.details)
      // A token has dots, the publishable key has none.
      return errorResponse(error, (request.headers.authorization ?? '').includes('.'))
    }
  }
}
