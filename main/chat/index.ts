export { type BuiltChat, type BuiltChatFrame, BuiltChats, type BuiltChatsHost } from './built-chats'
export { ChatPanel } from './chat-panel'
export { onChatShortcut } from './shortcut'
export { WindowChats } from './window-chats'
