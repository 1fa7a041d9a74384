import { pictures } from '../pictures'
import type { Clock, DrawOffScreen, Picture } from '../port'
import type { Host } from '../wire'

const SETTLE_MS = 1000

const isEmpty = (picture: Picture) => !picture.pixels().some((byte, at) => at % 4 === 3 && byte > 0)

export function offScreenDrawer(host: Host, clock: Clock, isSandboxed: () => boolean): DrawOffScreen {
  let lastDrawing = 0

  async function finishedPaint(drawing: number): Promise<Picture> {
    const loadedAt = clock.now()
    let newest: { readonly png: string; readonly picture: Picture } | undefined
    let png = ''
    for (;;) {
      png = (await host.ask('drawing.paint', { drawing })) ?? png
      if (png === newest?.png) return newest.picture
      const picture = pictures.decode(Buffer.from(png, 'base64'))
      if (picture && !isEmpty(picture)) newest = { png, picture }
      if (newest && clock.now() - loadedAt >= SETTLE_MS) return newest.picture
    }
  }

  return async ({ markup, size, signal }) => {
    signal?.throwIfAborted()
    const drawing = ++lastDrawing
    const aborted = Promise.withResolvers<never>()
    const abort = () => aborted.reject(signal?.reason)
    signal?.addEventListener('abort', abort)
    try {
      const loaded = host.ask('drawing.open', { drawing, markup, size, sandbox: isSandboxed() })
      const picture = await Promise.race([loaded.then(() => finishedPaint(drawing)), aborted.promise])
      // On a dense screen the engine paints more pixels than were asked for.
      return picture.resize(size)
    } finally {
      signal?.removeEventListener('abort', abort)
      host.tell('drawing.close', { drawing })
    }
  }
}
