import { watchSilence } from '@quendal/intelligence/follow/silence'
import { NetworkError } from '@quendal/kit/net-errors'

/** Streams of the platform show a sign of life more often. */
const LONGEST_SILENCE_MS = 60_000

/** The whole body. A connection that has died in silence ends in an error, where `text()` would wait for ever. */
export async function bodyTextOf(response: Response, silenceMs = LONGEST_SILENCE_MS): Promise<string> {
  const reader = response.body?.getReader()
  if (!reader) return ''
  const decoder = new TextDecoder()
  const { promise: silent, reject } = Promise.withResolvers<never>()
  const watch = watchSilence(silenceMs, () => reject(new NetworkError('The answer fell silent.')))
  const pieces: string[] = []
  try {
    for (;;) {
      watch.restart()
      const { done, value } = await Promise.race([reader.read(), silent])
      if (done) return pieces.join('') + decoder.decode()
      pieces.push(decoder.decode(value, { stream: true }))
    }
  } catch (failure) {
    reader.cancel(failure).catch(() => {})
    throw failure
  } finally {
    watch.stop()
  }
}
