export { KindFullScreenButton } from './full-screen-button'
export type { HostFullScreen } from './host-controller'
export { KindFullScreen, type KindFullScreenProps } from './kind-full-screen'
export {
  isIslandPresentation,
  type KindFullScreenState,
  useKindFullScreen,
  useKindFullScreenCloseClaim,
  useKindFullScreenTitle,
} from './state'
