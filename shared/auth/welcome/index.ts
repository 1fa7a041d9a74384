export { ownLook } from './own-look'
export { WelcomeArtPanel, type WelcomeArtPanelProps } from './welcome-art-panel'
export { WelcomeLayout, type WelcomeLayoutProps, WindowDragStrip } from './welcome-layout'
