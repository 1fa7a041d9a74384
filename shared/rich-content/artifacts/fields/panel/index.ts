// One chunk, which loads when somebody turns to a block's Controls. Nothing that draws blocks imports it outright.
export { CellInput, type CellInputProps } from './cell-input'
export { InlineRowPopoverBody, type InlineRowPopoverBodyProps } from './inline-row-popover'
export { BlockInspector } from './inspector'
export { BlockControlsPanelButton, type BlockControlsPanelButtonProps } from './panel-button'
export { scrollAreaOf } from './scroll-area'
