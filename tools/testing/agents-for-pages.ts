import type { Plugin } from 'vite'

type Listener = (request: unknown, response: unknown) => unknown

/**
 * Page tests can talk to agents, at `/agents`. These load with the server's own paths, since the tests' configuration is
 * read without them.
 */
export function agentsForPages(): Plugin {
  return {
    name: 'agents-for-pages',
    configureServer(server) {
      let loading: Promise<Listener> | undefined
      const load = async (): Promise<Listener> =>
        (await server.ssrLoadModule('/local-platform/agents/listener.ts')).agentListener()
      server.middlewares.use('/agents', async (request, response, next) => {
        try {
          loading ??= load()
          await (await loading)(request, response)
        } catch (failure) {
          next(failure)
        }
      })
    },
  }
}
