import type { RealtimeClientOptions } from '@supabase/realtime-js'
import { onTestFinished } from 'vitest'

type Library = typeof import('@supabase/realtime-js')

/**
 * For `vi.mock`: sockets hang up with their test, not a while later. Their heartbeats would otherwise go on in the tests
 * that follow in the same process, and set timers on those tests' clocks. They don't hang up with their last channel,
 * for whoever leaves and joins at once would then meet a socket that is closing, as nobody does in use.
 */
export async function socketsHangUp(load: () => Promise<Library>): Promise<Library> {
  const library = await load()
  class RealtimeClient extends library.RealtimeClient {
    constructor(endPoint: string, options?: RealtimeClientOptions) {
      super(endPoint, options)
      onTestFinished(() => void this.disconnect())
    }
  }
  return { ...library, RealtimeClient }
}
