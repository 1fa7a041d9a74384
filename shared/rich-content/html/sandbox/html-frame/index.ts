// Pages that somebody else wrote, in a frame that keeps them to themselves.
export {
  FOREIGN_FRAME_MARKER,
  FOREIGN_FRAME_NOTE,
  FOREIGN_FRAME_TAP_MARKER,
  standInForeignFrames,
} from './document/foreign-frames'
export {
  FRAME_SIZING_MARKER,
  frameSizingScript,
  inlineFrameDocument,
  READER_VH_VAR,
  rewriteDocumentViewportUnits,
} from './document/inline-document'
export { rewriteViewportUnits } from './document/rewrite-viewport-units'
export { foreignFrameOpenUrl } from './foreign-addresses'
export { INLINE_MIN_HEIGHT } from './frame-box'
export { type FrameRenderBlocks, frameRenderBlocks } from './frame-render-blocks'
export {
  documentFrameSandbox,
  type FramePageHost,
  HtmlDocumentFrame,
  type HtmlDocumentFrameProps,
} from './html-document-frame'
export { type InlineIncident, inlineFrameHeight, reportInlineIncident } from './inline-size'
export {
  FIRST_TOUCH,
  FIRST_TOUCH_ASK,
  FRAME_CANVAS,
  FRAME_OPEN_FOREIGN,
  FRAME_SCHEME,
  FRAME_SIZE,
  type FramedPageMessage,
  type FrameMessage,
} from './messages'
export { remainingScroll, wheelPixels } from './scroll-chaining'
