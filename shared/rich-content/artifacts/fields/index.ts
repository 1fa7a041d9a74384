// `useBlockControlsFor` is imported from its own file, since it brings the table of all types.
export { type BlockEdit, BlockEditProvider, codeEditing, useBlockEdit, useBlockEditOffered } from './block-edit'
export { useControlsOwnership } from './controls-ownership'
export { BlockControlsSlot, DisabledControlsSlot } from './controls-slot'
export { type BlockEditHistory, BlockEditHistoryProvider, handleUndoRedoKey, useBlockEditHistory } from './edit-history'
export { InlineControlField, InlineRowPopover } from './inline-fields'
export { type BlockControlsModel, useBlockControls } from './use-block-controls'
