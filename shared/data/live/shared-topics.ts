import { tellEach } from '@quendal/kit/listeners'
import { getOrMake } from '../remember'
import type { ChannelStatus, ChannelSubscription, LiveChannels } from './port'
import type { JoinTopic } from './socket'

interface SharedTopic {
  readonly readers: Set<ChannelSubscription>
  /** Unset until the first join has succeeded or failed. */
  status?: ChannelStatus
  leave?: () => void
}

/** The port over a socket that can join each topic only once: however many read a topic, they share that join. */
export function sharingTopics(join: JoinTopic): LiveChannels {
  const topics = new Map<string, SharedTopic>()

  function tell(topic: string, { readers }: SharedTopic, what: (reader: ChannelSubscription) => void) {
    tellEach(readers, `[realtime] a reader of ${topic} threw`, (reader) => readers.has(reader) && what(reader))
  }

  function joinFor(topic: string, shared: SharedTopic) {
    return join(topic, {
      message: (event, payload) => tell(topic, shared, (reader) => reader.event === event && reader.notice(payload)),
      status(status) {
        const before = shared.status
        if (status === before) return
        shared.status = status
        tell(topic, shared, (reader) => reader.status?.(status))
        if (before === 'disconnected') tell(topic, shared, (reader) => reader.backfill())
      },
    })
  }

  return {
    open(subscription) {
      const { topic } = subscription
      // A copy, so that one subscription may be opened twice.
      const reader = { ...subscription }
      const shared = getOrMake(topics, topic, (): SharedTopic => ({ readers: new Set() }))
      shared.readers.add(reader)
      if (shared.status === 'connected') reader.status?.('connected')
      shared.leave ??= joinFor(topic, shared)
      return {
        close() {
          if (!shared.readers.delete(reader) || shared.readers.size > 0) return
          topics.delete(topic)
          shared.leave?.()
        },
      }
    },
  }
}
