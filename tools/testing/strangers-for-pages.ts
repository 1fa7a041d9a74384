import type { Plugin } from 'vite'

/**
 * Page tests can plant addresses of another website: `http://stranger.localhost` with the page's own port, below `/strangers/`.
 * Whatever asks for one, also in a frame, is told at the page's own `/strangers/`, once.
 */
export function strangersForPages(): Plugin {
  return {
    name: 'strangers-for-pages',
    configureServer(server) {
      const asked: string[] = []
      server.middlewares.use('/strangers', ({ url = '' }, response) => {
        if (url === '/') return void response.end(JSON.stringify(asked.splice(0)))
        asked.push(url)
        response.statusCode = 404
        response.end()
      })
    },
  }
}
