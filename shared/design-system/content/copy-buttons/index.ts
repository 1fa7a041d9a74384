// The copy and export control of tables, which the page around them brings.
export { copyTrigger } from './copy-trigger'
export { DeferredCopyButtons } from './deferred-copy-buttons'
export { type CopyEngagement, useCopyEngagement } from './engagement'
export { HostCopyControls, hasCopyControls, UnboundCopyControls } from './host-controls'
export type { AgentCopyPayload, CopyChoice, CopyControlsSettings, ReadProgress, SheetColumn } from './settings'
