export { AspectRatioGlyph, AspectRatioSelect, type AspectRatioSelectProps } from './aspect-ratio-select'
