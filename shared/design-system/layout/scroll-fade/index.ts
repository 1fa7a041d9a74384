export { edgeFadeMask, SCROLL_EDGE_TOLERANCE_PX, type ScrollAxis, type ScrollEdges } from './scroll-edges'
export { ScrollFade, type ScrollFadeProps } from './scroll-fade'
export { useScrollEdgeAttributes, useScrollMaskFade } from './use-scroll-mask-fade'
