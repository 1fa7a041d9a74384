export { type BaseGlyphProps, IconBase } from './icon-base'
export {
  BulbSparkGlyph,
  CubeFrameGlyph,
  ListRowsGlyph,
  NodeRaysCountGlyph,
  NodeRaysGlyph,
  OrvekLogo,
  TwinPeaksGlyph,
} from './own-glyphs'
export { RecordTypeIcon, type RecordTypeIconProps, setRecordTypeIcons } from './record-type-icon'
export {
  DynamicIcon,
  getCuratedIconIdsForPicker,
  getIconComponent,
  getIconWithColorAndSize,
  IconResolver,
  isIconRegisteredSync,
  isRegisteredOrSetIconName,
  lateStaticNames,
  renderIcon,
} from './resolver'
