export { formatFieldValue } from './format-field-value'
export { shortNumberFormatOf } from './number-formats'
export {
  durationSecondsText,
  findChoice,
  jsonText,
  numberText,
  readAmount,
  readList,
  readNumber,
  scalarText,
  withAffixes,
} from './readers'
export { type DateRange, dateRangeText, objectSummary } from './record-text'
export { fieldFormatOf, initFieldFormats, valueFormatById } from './table'
export { type ColorToken, colorTokenText, readColorToken, readHexColor } from './tokens/color'
export { FONT_WEIGHTS, type FontToken, fontTokenText, readFontToken } from './tokens/font'
export { EASINGS, type MotionToken, motionTokenText, readMotionToken } from './tokens/motion'
export { readOpacity } from './tokens/opacity'
export { readShadowToken, type ShadowLayer, type ShadowToken, shadowCss, shadowSummary } from './tokens/shadow'
export type { FieldFormat, FormatOptions, FormattedValue, ValueFormat } from './value-format'
