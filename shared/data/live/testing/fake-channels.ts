import type { ChannelStatus, ChannelSubscription, LiveChannels } from '../port'

interface FakeChannels extends LiveChannels {
  /** The topic of each open subscription, in the order of their opening. */
  topics(): string[]
  /** `open <topic>` and `close <topic>`, as they happened. */
  readonly log: string[]
  send(topic: string, event: string, payload: unknown): void
  disconnect(): void
  /** With the backfill that follows a gap. */
  reconnect(): void
}

/** Channels in memory. The test is the service. */
export function fakeChannels(): FakeChannels {
  const open = new Set<ChannelSubscription>()
  const log: string[] = []
  const tellStatus = (status: ChannelStatus) => {
    for (const reader of [...open]) reader.status?.(status)
  }
  return {
    log,
    open(subscription) {
      const reader = { ...subscription }
      open.add(reader)
      log.push(`open ${reader.topic}`)
      return { close: () => void (open.delete(reader) && log.push(`close ${reader.topic}`)) }
    },
    topics: () => [...open].map(({ topic }) => topic),
    send(topic, event, payload) {
      for (const reader of [...open]) if (reader.topic === topic && reader.event === event) reader.notice(payload)
    },
    disconnect: () => tellStatus('disconnected'),
    reconnect() {
      tellStatus('connected')
      for (const reader of [...open]) reader.backfill()
    },
  }
}
