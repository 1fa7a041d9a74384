export { useInKindChat, useIsKindChatFor } from './context'
export type { KindChatControlsProps, KindChatFullScreen, KindChatOption } from './controls'
export { KindChatFrame, type KindChatFrameProps, KindChatHeaderRow } from './kind-chat-frame'
