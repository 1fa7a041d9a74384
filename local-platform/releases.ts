import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { Hono } from 'hono'
import { getMimeType } from 'hono/utils/mime'

/** The folder as it is at each request: `/releases/company-app/…` is the file `releases/company-app/…` in it. */
export function releasesHost(folder: string) {
  return new Hono().get('/:path{.+}', async (c) => {
    // Joined to the root first, so that no `..` can lead out of the folder.
    const file = join(folder, join('/', c.req.param('path')))
    const facts = await stat(file).catch(() => undefined)
    if (!facts?.isFile()) return c.notFound()
    const body = c.req.raw.method === 'HEAD' ? null : (Readable.toWeb(createReadStream(file)) as ReadableStream)
    const type = getMimeType(file) ?? 'application/octet-stream'
    return new Response(body, {
      headers: { 'content-type': type, 'content-length': String(facts.size), 'cache-control': 'no-cache' },
    })
  })
}
