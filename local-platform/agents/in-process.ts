import { seenRequest, Traffic } from '../control/traffic'
import { type Lives, USUAL_LIVES } from '../lives'
import { agentService } from './service'

interface AgentsInProcess {
  /** Stands in for the network's `fetch`. The token is the person's id. */
  readonly fetch: (address: string, options?: RequestInit) => Promise<Response>
  /** Takes the platform's faults. */
  readonly traffic: Traffic
  readonly agents: ReturnType<typeof agentService>['agents']
  readonly lives: Lives
  /** Answers a request that came over a network after all. */
  answer(request: Request): Promise<Response | 'cut'>
}

/** The agent service without network, certificate and sign-in, for tests and for the page that shows the chat. */
export function agentsInProcess(lives: Partial<Lives> = {}): AgentsInProcess {
  const traffic = new Traffic()
  const all = { ...USUAL_LIVES, ...lives }
  const callerOf = async ({ headers }: Request) => headers.get('authorization')?.replace(/^Bearer /, '') ?? null
  const { app, agents } = agentService({ lives: all, callerOf })

  const answer = async (request: Request) =>
    traffic.pass(await seenRequest(request, 'chat'), async () => app.fetch(request))

  async function fetched(address: string, options: RequestInit): Promise<Response> {
    const response = await answer(new Request(address, options))
    if (response === 'cut') throw new TypeError('The connection was cut')
    const { signal } = options
    if (!signal || !response.body) return response
    return new Response(response.body.pipeThrough(new TransformStream(), { signal }), response)
  }

  return {
    fetch(address, options = {}) {
      const { promise: aborted, reject } = Promise.withResolvers<never>()
      const abort = () => reject(options.signal?.reason)
      if (options.signal?.aborted) abort()
      options.signal?.addEventListener('abort', abort, { once: true })
      return Promise.race([fetched(address, options), aborted])
    },
    traffic,
    agents,
    lives: all,
    answer,
  }
}
