import { Hono } from 'hono'
import type { Lives } from '../lives'
import { Agents } from './agents'
import type { AgentEnv } from './doors/env'
import { inboxDoors } from './doors/inbox'
import { mandateDoors } from './doors/mandates'
import { operationDoors } from './doors/operations'
import { toolCallDoors } from './doors/tool-calls'
import { turnDoors } from './doors/turns'
import { workflowDoors } from './doors/workflows'

export interface AgentServiceOptions {
  readonly lives: Lives
  /** Whoever sends the request: a person's id, or a guest's; null when nobody can tell. */
  readonly callerOf: (request: Request) => Promise<string | null>
}

/** Plays the agent service. No model answers here, but the scripts of `demo/answers`. */
export function agentService({ lives, callerOf }: AgentServiceOptions) {
  const agents = new Agents(lives)
  const app = new Hono<AgentEnv>()
    .use(async (c, next) => {
      const person = await callerOf(c.req.raw)
      if (person === null) return c.json({ code: 'signed_out', message: 'Sign in to use the agents.' }, 401)
      c.set('person', person)
      await next()
    })
    .route('/', turnDoors(agents))
    .route('/', inboxDoors(agents))
    .route('/', toolCallDoors(agents))
    .route('/', operationDoors(agents))
    .route('/', workflowDoors(agents))
    .route('/', mandateDoors(agents))
  return { app, agents }
}
