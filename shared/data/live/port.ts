export type ChannelStatus = 'connected' | 'disconnected'

export interface ChannelSubscription {
  readonly topic: string
  readonly event: string
  /** The payload as the service sent it. */
  notice(payload: unknown): void
  /** The channel is back after a time in which notices may have been missed. */
  backfill(): void
  /** Told at each change. A channel that is down keeps trying by itself. */
  status?(status: ChannelStatus): void
}

export interface ChannelHandle {
  close(): void
}

/** The one way to the realtime service. */
export interface LiveChannels {
  open(subscription: ChannelSubscription): ChannelHandle
}
