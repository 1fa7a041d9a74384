export {
  type Box,
  type CanvasFit,
  type ChartFrame,
  canvasLayoutAxis,
  chartFrameForPresentation,
  fitScale,
  isVerticalLayout,
  isVerticalPresentation,
  isWideHorizontalPresentation,
  listPlacement,
  presentationAxis,
  READABLE_ZOOM,
  resolveSideBySide,
  type Size,
  sideRankBounds,
  stripPlacement,
  topRankBounds,
  useCanvasFit,
  type VerticalViewportInputs,
  verticalReadableViewport,
} from './fit'
export {
  type CanvasOpener,
  type OpenInCanvasRequest,
  openInCanvasInertProps,
  openInCanvasOffNotice,
  useOpenInCanvas,
} from './open-in-canvas'
export { type CanvasPresentation, CanvasPresentationProvider, useCanvasPresentation } from './presentation'
export type { SavedArtifactRow, SavedVersion } from './saved-artifact'
export { CANVAS_ITEM_UPDATED_EVENT, type SavedArtifact, useSavedArtifact } from './use-saved-artifact'
