export {
  boxesCollide,
  clampBox,
  compactGrid,
  type GridBox,
  type GridDirection,
  type GridPlacement,
  gridRows,
  nudgeBox,
  placeBox,
  placementOf,
  resolveGrid,
  samePlacement,
} from './boxes'
export {
  GRID_CANVAS_COLUMNS,
  GRID_CANVAS_GAP_PX,
  GRID_CANVAS_PHONE_MAX_PX,
  GRID_CANVAS_ROW_PX,
  type GridBreakpoint,
  type GridCanvasItem,
  type GridFit,
  phoneGrid,
  reflowGrid,
  resolveGridCanvas,
} from './canvas'
export { GridCanvas, type GridCanvasProps, type GridTileContext } from './grid-canvas'
export { insertLines, packLines, stepLines } from './lines'
