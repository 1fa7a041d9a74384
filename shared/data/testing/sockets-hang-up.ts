import type { RealtimeClientOptions } from '@supabase/realtime-js'

type Library = typeof import('@supabase/realtime-js')

/**
 * For `vi.mock`: sockets hang up with their last channel, not a while later. Their heartbeats would otherwise go on in
 * the tests that follow in the same process, and set timers on those tests' clocks.
 */
export async function socketsHangUp(load: () => Promise<Library>): Promise<Library> {
  const library = await load()
  class RealtimeClient extends library.RealtimeClient {
    constructor(endPoint: string, options?: RealtimeClientOptions) {
      super(endPoint, { ...options, disconnectOnEmptyChannelsAfterMs: 0 })
    }
  }
  return { ...library, RealtimeClient }
}
