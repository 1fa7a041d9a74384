/*
 * Builds the HTTP application of the agent service around one `Agents` instance. The middleware
 * comes first: it resolves the caller and stores the id as `person`, so the route groups mounted
 * after it can rely on that value. The groups share the root path and the same `agents`, which is
 * also returned for callers that need its state outside a request.
 */
import { Hono } from 'hono'
import type { Lives } from '../lives'
import type { DatabaseActions } from './actions'
import { Agents } from './agents'
import { actionRoutes } from './routes/actions'
import type { AgentEnv } from './routes/env'
import { inboxRoutes } from './routes/inbox'
import { mandateRoutes } from './routes/mandates'
import { operationRoutes } from './routes/operations'
import { toolCallRoutes } from './routes/tool-calls'
import { turnRoutes } from './routes/turns'
import { workflowRoutes } from './routes/workflows'

interface AgentServiceOptions {
  readonly lives: Lives
  /** Whoever sends the request: a person's id, or a guest's; null when nobody can tell. */
  readonly callerOf: (request: Request) => Promise<string | null>
  readonly databaseActions?: DatabaseActions
}

/** Plays the agent service. No model answers here, but the scripts of `demo/answers`. */
export function agentService({ lives, callerOf, databaseActions }: AgentServiceOptions) {
  const agents = new Agents(lives, databaseActions)
  const app = new Hono<AgentEnv>()
    .use(async (c, next) => {
      const person = await callerOf(c.req.raw)
      // Returning without `next()` ends the request here, so none of the routes below runs without
      // a person.
      if (person === null) return c.json({ code: 'signed_out', message: 'Sign in to use the agents.' }, 401)
      c.set('person', person)
      await next()
    })
    .route('/', turnRoutes(agents))
    .route('/', inboxRoutes(agents))
    .route('/', toolCallRoutes(agents))
    .route('/', actionRoutes(agents))
    .route('/', operationRoutes(agents))
    .route('/', workflowRoutes(agents))
    .route('/', mandateRoutes(agents))
  return { app, agents }
}
