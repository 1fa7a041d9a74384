export { ChatClamp, type ChatClampProps } from './chat-clamp'
export { ChatClampPolicy, useChatClampUnfold } from './policy'
export { findVerticalScrollTraps } from './scroll-traps'
