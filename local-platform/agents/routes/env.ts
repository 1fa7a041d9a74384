/*
 * Gives the route files their shared context type, one JSON shape for refusals, and readers that
 * turn bad input into an empty value.
 */
import type { Context } from 'hono'
import type { ContentfulStatusCode } from 'hono/utils/http-status'

export interface AgentEnv {
  Variables: { person: string }
}

export type AgentContext = Context<AgentEnv>

export const refuse = (c: AgentContext, status: ContentfulStatusCode, code: string, message: string, more?: object) =>
  c.json({ code, message, ...more }, status)

/** The same for what isn't there and for what belongs to somebody else. */
export const notFound = (c: AgentContext) => refuse(c, 404, 'not_found', 'There is nothing at this address.')

export async function bodyOf(c: AgentContext): Promise<Readonly<Record<string, unknown>>> {
  const body: unknown = await c.req.json().catch(() => undefined)
  // Object(undefined) and Object(null) are both {}, so callers can read fields unchecked.
  return Object(body)
}

/**
 * '20' gives 20, while '-1', '1.5' and a missing text give null.
 */
export const numberOrNull = (text: string | undefined) => (/^\d+$/.test(text ?? '') ? Number(text) : null)
