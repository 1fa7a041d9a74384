export { type CanvasColumn, CanvasLayout, type CanvasLayoutProps, type CanvasPanel } from './canvas-layout'
export {
  PHONE_PANE_OFF_CLASS,
  ResizableHandle,
  type ResizableHandleProps,
  ResizablePanel,
  ResizablePanelGroup,
  type ResizablePanelGroupProps,
} from './panels'
export { ResizableSplit, type ResizableSplitProps } from './resizable-split'
