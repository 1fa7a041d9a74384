// How a stored value reads: the look of its column, and its text. Nothing here draws.
export { currencyCodeFor } from '@quendal/records/fields/display-format'
export { fieldValueText, type RelationWords, type ValueTextOptions } from './field-value-text'
export { type JsonValue, jsonValueOf } from './json-value'
export {
  dateLookFor,
  dateTextFor,
  declaredFormatOf,
  fieldCarriesTime,
  formatForField,
  formatForFieldWith,
  isDatedField,
  isYearColumn,
  isYearLikeNumber,
  type ShownField,
  systemTimeKind,
  valueHasTime,
  withBusinessZone,
} from './looks'
export { specialValueText } from './special-text'
export { valueSummary } from './value-summary'
