import { getRequestListener } from '@hono/node-server'
import type { Control } from '../control/contract'
import { LiveStreams } from '../control/live-streams'
import { answerOf, callControl } from '../control/service'
import type { StreamFaultKind } from '../control/stream-faults'
import { agentsInProcess } from './in-process'

/** What a page may do to the agents that a tool serves for it alone. */
export type AgentControl = Pick<
  Control,
  'addFault' | 'clearFaults' | 'release' | 'requests' | 'clearRequests' | 'setLives'
> & {
  /** Spoils the answers that are streaming in right now, from their next line on. */
  spoilStreams(fault: StreamFaultKind): Promise<void>
}

/** Serves agents of its own, without certificate and sign-in: the token is the person. `/control` takes the faults. */
export function agentListener() {
  const { answer, traffic, lives } = agentsInProcess()
  const live = new LiveStreams()
  const control: AgentControl = {
    addFault: async (fault) => traffic.addFault(fault),
    clearFaults: async () => traffic.clearFaults(),
    async release() {
      traffic.release('go-on')
      live.release()
    },
    spoilStreams: async (fault) => live.spoil(fault),
    requests: async (match) => traffic.requests(match ?? {}),
    clearRequests: async () => traffic.clearRequests(),
    setLives: async (changed) => void Object.assign(lives, changed),
  }
  return getRequestListener(async (request, { incoming }) => {
    if (new URL(request.url).pathname === '/control') {
      return Response.json(await answerOf(async () => callControl(control, await request.json())))
    }
    const response = await answer(request)
    if (response !== 'cut') return live.watch(response)
    incoming.socket.destroy()
    return new Response()
  })
}
