export {
  BoxesGlyph,
  CheckGlyph,
  ChevronDownGlyph,
  ChevronRightGlyph,
  CircleAlertGlyph,
  CircleXGlyph,
  CopyGlyph,
  InfoGlyph,
  LoaderCircleGlyph,
  Maximize2Glyph,
  MaximizeGlyph,
  Minimize2Glyph,
  PencilGlyph,
  PlayGlyph,
  RefreshCwGlyph,
  RotateCcwGlyph,
  Trash2Glyph,
  TriangleAlertGlyph,
  WebhookGlyph,
  XGlyph,
  ZapGlyph,
} from './copied.generated'
export { createGlyph, type Glyph, type GlyphNode, type GlyphProps, glyphSvgProps } from './create-glyph'
export { CircleCheckGlyph, FilePlusGlyph } from './drawn'
export { glyphPixelSize } from './pixel-size'
export { STROKE_ICON_PATHS, STROKE_ICON_VIEWBOXES } from './stroke-paths'
