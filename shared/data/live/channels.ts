import { globalSlot } from '@quendal/kit/global-slot'
import { isRecord } from '@quendal/kit/unknown-value'
import { hostClient } from '../connection/host-binding'
import { lazyModule } from '../lazy'
import type { TokenClient } from '../rest/rest-client'
import type { LiveChannels } from './port'
import { sharingTopics } from './shared-topics'

/** After the library has failed to load, as it does while offline. */
const LOAD_AGAIN_MS = 5000

/** The channels of one person over one socket. `transport` is for Node, whose own class cannot reach a local platform. */
export function createLiveChannels(
  { access }: Pick<TokenClient, 'access'>,
  transport?: typeof WebSocket,
): LiveChannels {
  const socket = lazyModule(async () => (await import('./socket')).openSocket(access, transport))
  return sharingTopics((topic, listener) => {
    let leave: (() => void) | undefined
    let retry: ReturnType<typeof setTimeout> | undefined
    let hasLeft = false
    function join() {
      socket.load().then(
        (joinTopic) => {
          if (!hasLeft) leave = joinTopic(topic, listener)
        },
        (failure) => {
          if (hasLeft) return
          if (!retry) console.error(`[realtime] the channel client did not load, so ${topic} is not live yet`, failure)
          retry = setTimeout(join, LOAD_AGAIN_MS)
          listener.status('disconnected')
        },
      )
    }
    join()
    return () => {
      hasLeft = true
      clearTimeout(retry)
      leave?.()
    }
  })
}

const isTokenClient = (client: unknown): client is TokenClient => isRecord(client) && isRecord(client.access)

/** The channels of the client that `connectPage` has made. */
export const pageChannels: LiveChannels = {
  open(subscription) {
    const client = hostClient()
    if (!isTokenClient(client)) {
      console.warn(`[realtime] this page is not connected, so ${subscription.topic} is not live.`)
      return { close() {} }
    }
    const byClient = globalSlot('quendal.data.live-channels', () => new WeakMap<TokenClient, LiveChannels>())
    const channels = byClient.get(client) ?? createLiveChannels(client)
    byClient.set(client, channels)
    return channels.open(subscription)
  },
}
