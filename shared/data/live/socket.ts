// The realtime library, and what it leaves to us. It loads with a page's first channel.
import { type RealtimeChannel, RealtimeClient } from '@supabase/realtime-js'
import type { DatabaseAccess } from '../rest/rest-client'
import type { ChannelStatus } from './port'

/** The waits before a channel that the service has closed is joined again. The last one repeats. */
const REJOIN_DELAYS_MS = [1000, 2000, 5000, 10_000]

export interface TopicListener {
  message(event: string, payload: unknown): void
  /** May be called with the same status again. */
  status(status: ChannelStatus): void
}

/** Joins a topic and returns the function that leaves it. A topic can only be joined once at a time. */
export type JoinTopic = (topic: string, listener: TopicListener) => () => void

/** One socket. It connects with its first channel, and hangs up a while after its last. */
export function openSocket(access: DatabaseAccess, transport?: typeof WebSocket): JoinTopic {
  const client = new RealtimeClient(`${access.url.replace(/^http/, 'ws').replace(/\/+$/, '')}/realtime/v1`, {
    params: { apikey: access.publishableKey },
    // Asked at every heartbeat and reconnect, so a renewed token reaches the channels.
    accessToken: async () => (await access.accessToken()) || null,
    transport,
  })

  return (topic, listener) => {
    let channel: RealtimeChannel | undefined
    let rejoin: ReturnType<typeof setTimeout> | undefined
    let closings = 0
    let hasLeft = false

    // The library comes back by itself after a cut connection or a refused join, but not after the service has
    // closed the channel, as it does when the token runs out.
    function joinLater() {
      rejoin = setTimeout(join, REJOIN_DELAYS_MS[closings++] ?? REJOIN_DELAYS_MS.at(-1))
    }

    function heard(state: string) {
      if (hasLeft) return
      if (state === 'SUBSCRIBED') closings = 0
      if (state === 'CLOSED') joinLater()
      // Its next try would otherwise show the same token, which may be what was refused.
      if (state === 'CHANNEL_ERROR') void client.setAuth()
      listener.status(state === 'SUBSCRIBED' ? 'connected' : 'disconnected')
    }

    async function join() {
      try {
        // Otherwise the first join leaves before the token is there, and is refused.
        await client.setAuth()
        if (hasLeft) return
        channel = client.channel(topic, { config: { private: true } })
        channel
          .on('broadcast', { event: '*' }, ({ event, payload }) => listener.message(event, payload))
          .subscribe(heard)
      } catch (failure) {
        console.error(`[realtime] ${topic} could not be joined`, failure)
        listener.status('disconnected')
      }
    }

    void join()
    return () => {
      hasLeft = true
      clearTimeout(rejoin)
      // A second leave would take a newer channel of this topic off the library's list.
      if (channel && channel.state !== 'closed') void client.removeChannel(channel)
    }
  }
}
