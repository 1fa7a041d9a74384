export { VIEWPORT_HINT_NAME, viewportHintValue } from './hint-value'
export { useViewportHint, useViewportPhoneHint } from './hints'
export { MOBILE_BREAKPOINT, useIsMobile, useMediaQuery } from './hooks'
