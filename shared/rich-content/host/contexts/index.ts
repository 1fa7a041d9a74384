// Controls of the kind scope are imported from `contexts/kind-scope`.
export { ActsOffered, useActsOffered } from './acts'
export {
  BLOCK_MENU_ROWS,
  type BlockMenuOptions,
  type GovernedMenuRow,
  parseBlockMenuOptions,
  withBlockMenuDefaults,
} from './block-menu-options'
export { ExplicitKindSource, useExplicitKindSource } from './explicit-kind-source'
export { HomeContext, useHomeOfSaves } from './home'
export { hookIdentityKey } from './hook-identity'
export {
  type IslandBlockOptions,
  IslandBlockOptionsContext,
  type IslandWebHost,
  IslandWebHostContext,
  NATIVE_MENU,
  pickIslandOption,
  ShowHtmlAsPageContext,
  type TaskItem,
  useIslandBlockOptions,
  useIslandWebHost,
  useShowHtmlAsPage,
} from './islands'
export { StreamCutOffContext, StreamingContext, useIsStreaming, useStreamCutOff } from './message-state'
export { createRevisionStore, type RevisionStore, withKeyedOn, withRevisionKey } from './revisions'
export { mergeSyntaxOptions, type SyntaxOptions, SyntaxOptionsProvider, useSyntaxOptions } from './syntax-options'
export { isUnifiedBlocksOn, UnifiedBlocksProvider, useUnifiedBlocks, useUnifiedBlocksOffInChat } from './unified-blocks'
export { useWakeSwap } from './wake-swap'
