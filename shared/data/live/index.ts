// Channels of the realtime service: how they are declared, and the one port through which they are opened.
export { createLiveChannels, pageChannels } from './channels'
export type { ChannelHandle, ChannelStatus, ChannelSubscription, LiveChannels } from './port'
export {
  declareRealtimeChannel,
  defineRealtimeChannel,
  type RealtimeChannel,
  type RealtimeChannelSpec,
  RealtimeNamespaceTakenError,
} from './registry'
