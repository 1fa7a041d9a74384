export { AssistPeekCard, type AssistPeekCardProps } from './assist-peek-card'
export { AssistPeekHover, type AssistPeekHoverProps } from './assist-peek-hover'
export { AssistTray, type AssistTrayProps } from './assist-tray'
