export {
  isPartBlock,
  isPropertyBlock,
  isSectionBlock,
  type PeekBlock,
  type PeekEntityRef,
  type PeekFactBlock,
  type PeekPartBlock,
  type PeekPropertyBlock,
  type PeekPropertyEdit,
  type PeekSectionBlock,
  peekBlockKey,
} from './blocks/block'
export { PeekBlockView, PeekProperty } from './blocks/block-view'
export { PeekInputPreview } from './blocks/input-preview'
export { PeekPropertyEditor } from './blocks/property-editor'
export {
  PeekEntity,
  type PeekEntityRenderer,
  PeekEntityRendererProvider,
  PeekPart,
  type PeekPartRenderer,
  PeekPartRendererProvider,
} from './blocks/renderers'
export { PeekExpandableMarkdown, PeekItems } from './blocks/section-block'
export { PeekToken } from './blocks/token'
export { PeekBody, PeekBodySkeleton } from './card/body'
export { PeekCard, type PeekCardProps } from './card/card'
export { densitySpacing, PeekContext, PeekSheetContext, PeekWindowContext, usePeekContext } from './card/contexts'
export { PeekHeader, type PeekHeaderProps } from './card/header'
export { PeekHoldContext, useHoldCount, usePeekHold } from './card/hold'
export { PeekRule } from './card/rule'
export { PEEK_CARD_SIZES, PEEK_ROOM_VAR, type PeekSize } from './card/sizes'
export { PEEK_MAX_RECORD_DOORS, ROW_DOOR_LIMIT, takeRecordDoors, takeRowDoors } from './doors/take-doors'
export { capPeekDoors, PEEK_DOORS, type PeekDoor, peekDoorKey, resolvePeekDoor } from './doors/vocabulary'
export { PeekFooter, type PeekFooterProps } from './footer/footer'
export { hasOpenWays, OpenControl, type OpenControlProps, useDeferredMenu } from './footer/open-control'
export { PeekCodeBlock } from './pieces/code-block'
export type { PeekGlyph } from './pieces/glyph'
export { PeekLine } from './pieces/line'
export { PeekAvatar, PeekMedia } from './pieces/media'
export { type PeekRow, PeekRows } from './pieces/rows'
export { PeekCallout, PeekSection } from './pieces/section'
export { PeekTags } from './pieces/tags'
export { PeekText } from './pieces/text'
export type { PeekTone } from './pieces/tones'
export { Peek, type PeekProps } from './record/peek'
export type { PeekRecord } from './record/record'
export { peekRecordData } from './record/record-data'
export { PEEK_WINDOW_MARGIN_PX, PEEK_WINDOW_Z } from './surfaces/floating-window'
export { PeekHoverCard, type PeekHoverCardProps } from './surfaces/hover-card'
export { PeekPopover, type PeekPopoverProps } from './surfaces/popover'
export { type PeekPresentation, resolvePresentation } from './surfaces/presentation'
export { PeekSheet } from './surfaces/sheet'
export { PeekInlineProvider, PeekWindow, type PeekWindowProps } from './surfaces/window'
